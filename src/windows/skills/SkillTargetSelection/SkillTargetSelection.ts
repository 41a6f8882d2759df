/*
 * Handles the step between picking a skill and using it: an overlay shows the skill's name, a hint
 * and the level while the player chooses an entity or a spot on the map. The window is appended
 * first, then `set` stores the skill with its target flags and puts the shared cursor, mouse and
 * picking state into aiming mode. A press reaches `onMapMouseDown`, which hides the overlay, tests
 * what is under the pointer against the flags and reports the choice through a replaceable
 * callback. `onRemove` puts the shared state back to normal when the window goes.
 */
import { Emitter } from '../../../core/Emitter';
import { KeyState } from '../../../core/input/KeyState';
import { MouseState } from '../../../core/input/MouseState';
import { Session } from '../../../core/state/Session';
import { getMessage } from '../../../db/lookups/messages';
import { SkillInfo } from '../../../db/tables/skills/SkillInfo';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { ObjectTypes } from '../../../entities/entityTypes';
import { getPlayer } from '../../../entities/getPlayer';
import { type SkillRecord, SkillTargets } from '../../../player/skills/SkillRecord';
import { ControlsPreferences } from '../../../preferences/ControlsPreferences';
import { Cursor } from '../../../renderer/cursor/Cursor';
import { Renderer } from '../../../renderer/frame/Renderer';
import { clampTo } from '../../../ui/kit/clampTo';
import { consumeKey } from '../../../ui/kit/keys';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { MouseMode } from '../../../ui/window/windowTypes';
import { drawSkillLevelLabel, drawSkillNameLabel } from './aimingLabels';
import styles from './SkillTargetSelection.css?raw';
import phoneStyles from './SkillTargetSelection.phone.css?raw';

const HINT_MESSAGE = 234;
const { ENEMY, PLACE, FRIEND, TRAP, PET, HOMUN } = SkillTargets;

/** The kinds of target that each type of entity counts as. Entities of other types can't be targets. */
const TARGET_FLAGS: Readonly<Partial<Record<number, number>>> = {
    [ObjectTypes.TYPE_MOB]: ENEMY | PET,
    [ObjectTypes.TYPE_UNIT]: ENEMY | PET,
    [ObjectTypes.TYPE_TRAP]: TRAP,
    [ObjectTypes.TYPE_HOM]: HOMUN | FRIEND,
    [ObjectTypes.TYPE_MERC]: HOMUN | FRIEND,
    [ObjectTypes.TYPE_PC]: FRIEND,
    [ObjectTypes.TYPE_ELEM]: FRIEND,
};

/**
 * The comparisons are strict, so boxes that only share an edge do not overlap: a window that ends
 * at x 300 does not cover a character that begins at 300. Without a host element the rectangle is
 * empty and lies at 0, 0.
 */
function covers({ _host: host }: GUIComponent, { boundingRect: { x1, y1, x2, y2 } }: Entity): boolean {
    const { left, top, right, bottom } = host?.getBoundingClientRect() ?? new DOMRect();
    return left < x2 && right > x1 && top < y2 && bottom > y1;
}

/**
 * `useLevel` stays writable because `setSkillLevelDelta` changes it on the very object that was
 * given to `set`.
 */
type AimedSkill = Pick<SkillRecord, 'SKID' | 'level' | 'useLevel'>;

/** The overlay that is shown while a skill waits for its target. The map view passes the next press to it. */
class SkillTargetSelectionWindow extends GUIComponent {
    readonly TYPE = SkillTargets;
    /**
     * Any mode but STOP also keeps this overlay out of the windows that `uncoverPlayer` moves
     * aside.
     */
    override mouseMode: MouseMode = MouseMode.CROSS;
    override needFocus = false;
    override captureKeyEvents = true;

    /** Called when the player has chosen a target. Set by the handlers. */
    onUseSkillToId: (skillId: number, level: number, targetId: number) => void = () => {};
    onUseSkillToPos: (skillId: number, level: number, x: number, y: number) => void = () => {};
    /**
     * Gets no skill id or level, as it serves only skills whose flags are exactly PET.
     */
    onPetSelected: (targetId: number) => void = () => {};

    private readonly begun = new Emitter<[hint: string]>();
    /** Fires when a skill begins to wait for its target, with a text that says what the player should choose. */
    readonly onBegun = this.begun.on;

    private skill: AimedSkill = { SKID: 0, level: 0 };
    private flags = 0;

    /**
     * A `useLevel` of 0 counts as not chosen, just like a missing one, and gives way to `level`.
     */
    private get level(): number {
        return this.skill.useLevel || this.skill.level;
    }

    override render(): string {
        return '<canvas class="name"></canvas><canvas class="hint"></canvas><canvas class="level"></canvas>';
    }

    /**
     * The hint is the same for each skill, so it is drawn once here, while `set` redraws the name
     * and the level.
     */
    override init(): void {
        drawSkillNameLabel(this.query('.hint'), getMessage(HINT_MESSAGE));
    }

    override onAppend(): void {
        const level = this.query('.level');
        const { screen } = MouseState;
        // NaN equals nothing, so the first call below can't return early and the label gets its
        // place at once.
        let [x, y] = [Number.NaN, Number.NaN];
        const followPointer = () => {
            if (screen.x === x && screen.y === y) return;
            ({ x, y } = screen);
            level.style.left = `${x}px`;
            level.style.top = `${y}px`;
            level.hidden = x < 0; // a finger has no pointer
        };
        followPointer();
        Renderer.render(followPointer);
        this.whileShown.add(() => Renderer.stop(followPointer));
    }

    /**
     * Undoes what `set` changed in shared state. The cursor is unfrozen before its type changes,
     * just as `set` freezes it only after choosing the type.
     */
    override onRemove(): void {
        Cursor.blockMagnetism = Cursor.freeze = false;
        Cursor.setType(Cursor.ACTION.DEFAULT);
        EntityManager.setSupportPicking(false);
        MouseState.state = MouseState.MOUSE_STATE.NORMAL;
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (event.keyCode !== KeyState.ESCAPE) return true;
        this.hide();
        return consumeKey(event);
    }

    /**
     * Starts aiming; call it after `append`. A player who has already chosen a target by touch need not choose it
     * again.
     */
    set(skill: AimedSkill, flags: number, name?: string): void {
        this.skill = skill;
        this.flags = flags;
        // Without flags there is nothing to aim at: the skill is remembered, but cursor, mouse
        // state and labels stay as they are.
        if (!flags) return;
        const focus = Session.TouchTargeting && !(flags & PLACE) && EntityManager.getFocusEntity();
        if (focus) {
            this.hide();
            this.useOn(focus);
            return;
        }
        Cursor.blockMagnetism = Boolean(flags & PLACE);
        MouseState.state = MouseState.MOUSE_STATE.USESKILL;
        EntityManager.setSupportPicking(Boolean(flags & FRIEND));
        drawSkillNameLabel(this.query('.name'), name ?? SkillInfo[skill.SKID]?.SkillName ?? '');
        drawSkillLevelLabel(this.query('.level'), this.level);
        Cursor.setType(Cursor.ACTION.TARGET);
        Cursor.freeze = true;
        this.uncoverPlayer();
        // Comes last, so that listeners find the aiming fully set up. It does not fire for empty
        // flags or for a target already chosen by touch.
        this.begun.emit(getMessage(HINT_MESSAGE));
    }

    /**
     * Does nothing for skills without separate levels. With a `level` of 5 and no `useLevel`, a
     * step of -1 gives 4; further steps down end at 1, and steps up end at 5.
     */
    setSkillLevelDelta(step: number): void {
        const { skill } = this;
        if (!SkillInfo[skill.SKID]?.bSeperateLv) return;
        skill.useLevel = clampTo(this.level + step, { min: 1, max: skill.level });
        drawSkillLevelLabel(this.query('.level'), this.level);
    }

    /**
     * Ends the aiming and uses the skill on what is under the pointer. True when the press must have no other effect.
     * Without an event, the press is a touch.
     */
    onMapMouseDown(event?: MouseEvent): boolean {
        // Hiding comes first, so each press ends the aiming, even one that hits nothing. `skill`
        // and `flags` keep their values, and the lines below still read them.
        this.hide();
        if (!MouseState.intersect) return true;
        // Another button only cancels the aiming; false lets that press have its usual effect.
        if (event && event.button !== 0) return false;
        event?.stopImmediatePropagation();
        event?.preventDefault();
        const over = EntityManager.getOverEntity();
        // A skill for a place takes the ground position even if an entity is under the pointer.
        // Otherwise a trap counts only for skills that carry the TRAP flag.
        if (this.flags & PLACE) {
            this.onUseSkillToPos(this.skill.SKID, this.level, MouseState.world.x, MouseState.world.y);
        } else if (over && (over.objecttype !== ObjectTypes.TYPE_TRAP || this.flags & TRAP)) {
            this.selectTargetEntity(over);
        }
        return true;
    }

    intersectEntityId(GID: number): void {
        const entity = EntityManager.get(GID);
        if (entity) this.selectTargetEntity(entity);
    }

    /** Lets the windows that lie over the player's character step aside until the aiming ends. */
    private uncoverPlayer(): void {
        const player = getPlayer();
        if (!player) return;
        for (const window of UIManager.components.values()) {
            const isWindow = window.mouseMode === MouseMode.STOP && window.phoneLook.form !== 'hud';
            // `covers` is tested last, so that only shown windows that may step aside are
            // measured.
            if (!isWindow || window.holdsTargets || !window.isShown || !covers(window, player)) continue;
            window.isAside = true;
            this.whileShown.add(() => {
                window.isAside = false;
            });
        }
    }

    private selectTargetEntity(entity: Entity): void {
        const { flags } = this;
        const targetFlags = TARGET_FLAGS[entity.objecttype];
        if (targetFlags === undefined) return;
        const isForced = KeyState.SHIFT || ControlsPreferences.noshift;
        // One shared flag is enough: a monster counts as ENEMY and PET, so a skill with ENEMY
        // alone accepts it. Without a shared flag, Shift, the `noshift` preference or
        // `canAttackEntity` can still let the target through.
        if (!(targetFlags & flags || isForced || entity.canAttackEntity())) return;
        // The comparison is with the whole mask, so PET combined with other flags goes on to
        // `useOn`. There, a skill with the ENEMY flag is never used on the player's own character,
        // not even with Shift.
        if (flags === PET) this.onPetSelected(Number(entity.GID));
        else if (!(flags & ENEMY && entity === getPlayer())) this.useOn(entity);
    }

    private useOn({ GID }: Entity): void {
        this.onUseSkillToId(this.skill.SKID, this.level, Number(GID));
    }
}

export const SkillTargetSelection = UIManager.addComponent(
    new SkillTargetSelectionWindow('SkillTargetSelection', styles, { form: 'hud', sheet: phoneStyles }),
);
UIManager.onErrorBox(() => SkillTargetSelection.hide());
