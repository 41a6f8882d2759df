import { PreferenceStore } from '../../../core/state/PreferenceStore';
import { GraphicsPreferences } from '../../../preferences/GraphicsPreferences';
import { saveRecord } from '../../../ui/kit/placement';
import { TickBox } from '../../../ui/kit/TickBox';
import type { GUIComponent } from '../../../ui/window/GUIComponent';

/** The page of a built equipment window on which the look and the motion of damage numbers are chosen. */
export class DamageStylePage {
    private readonly skins: readonly HTMLElement[];
    private readonly motions: readonly TickBox[];

    constructor(owner: GUIComponent) {
        this.skins = owner.queryAll('.skin-option');
        for (const [skin, button] of this.skins.entries())
            button.addEventListener('click', () => this.setDamageSkin(skin));
        const labels = owner.queryAll('.motion');
        this.motions = owner
            .queryAll('.motion-check')
            .map(
                (box, motion) =>
                    new TickBox(box, { label: labels[motion], onChange: () => this.setDamageMotion(motion) }),
            );
        this.markChosen();
        // The look and the motion can also be changed elsewhere, so the boxes follow the saved settings.
        PreferenceStore.onSaved((record) => record === GraphicsPreferences && this.markChosen());
    }

    setDamageSkin(skin: number): void {
        GraphicsPreferences.damageSkin = skin;
        saveRecord(GraphicsPreferences);
    }

    setDamageMotion(motion: number): void {
        GraphicsPreferences.damageMotion = motion;
        saveRecord(GraphicsPreferences);
    }

    private markChosen(): void {
        const { damageSkin, damageMotion } = GraphicsPreferences;
        for (const [at, button] of this.skins.entries()) button.classList.toggle('active', at === damageSkin);
        for (const [at, box] of this.motions.entries()) box.checked = at === damageMotion;
    }
}
