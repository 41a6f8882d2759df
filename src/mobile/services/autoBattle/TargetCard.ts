/*
 * Keeps a small card up to date with the monster that the player is fighting. Each call of
 * `update` picks the target afresh, then fills in the card, or hides it when there is none. The
 * GID of the last target is kept between calls and decides whether the portrait has to be loaded
 * again.
 */
import { Session } from '../../../core/state/Session';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { ObjectTypes } from '../../../entities/entityTypes';
import { getPlayer } from '../../../entities/getPlayer';
import { createElement } from '../../../ui/kit/createElement';
import { Hud } from '../../hud/Hud';
import { setAttribute, setHidden, setStyle, setText } from '../../kit/writeChanges';
import { monsterPortrait } from '../../portraits/monsterPortrait';
import { statusCardRect } from '../../shell/installMobileHudShell';

const GAP_PX = 6;

function findTarget(): Entity | undefined {
    const player = getPlayer();
    if (!Session.Playing || !player) return undefined;
    // A focused monster comes first. If the focus is on nothing or on something else, the player's
    // own `targetGID` is tried, so that looking at another kind of entity doesn't hide the fight.
    let target = EntityManager.getFocusEntity();
    if (target?.objecttype !== ObjectTypes.TYPE_MOB && player.targetGID) target = EntityManager.get(player.targetGID);
    if (target?.objecttype !== ObjectTypes.TYPE_MOB || target.remove_tick || target.culled) return undefined;
    // A reference can outlive its entity, so the target counts only while the manager still holds
    // this same object under its GID.
    return EntityManager.get(target.GID) === target && !target.isDead() ? target : undefined;
}

function findNeighbour(): DOMRect | undefined {
    const actions = Hud.element.querySelector('.hvl-progression-actions')?.getBoundingClientRect();
    // Actions that are missing or not laid out have no width, and the card then goes beside the
    // status card.
    return actions?.width ? actions : statusCardRect();
}

/** Shows the monster that the player is fighting, beside the status card. */
export class TargetCard {
    private readonly portrait = createElement('img');
    private readonly level = createElement('span', { className: 'hvl-target-lv' });
    private readonly name = createElement('span', { className: 'hvl-target-name' });
    private readonly fill = createElement('i');
    private readonly bar = createElement('div', { className: 'hvl-target-hp' }, this.fill);
    readonly element = createElement(
        'div',
        { className: 'hvl-target-card', role: 'group', hidden: true },
        createElement('div', { className: 'hvl-target-pic' }, this.portrait, this.level),
        this.name,
        this.bar,
    );
    private shownGID: Entity['GID'] = 0;

    update(): void {
        const target = findTarget();
        if (target) this.show(target);
        // Set after `show`, which compares the old value with the new GID. Without a target it
        // returns to 0, so a monster that comes back gets its portrait anew.
        this.shownGID = target?.GID ?? 0;
        setHidden(this.element, !target);
    }

    private show(target: Entity): void {
        const { element, portrait, bar } = this;
        const neighbour = findNeighbour();
        if (target.GID !== this.shownGID) {
            portrait.removeAttribute('src');
            portrait.classList.remove('missing');
            monsterPortrait({ id: Number(target.job), spr: target.files.body.spr }, portrait);
        }
        const name = target.display.name || 'Monster';
        const level = target.clevel > 0 ? String(target.clevel) : '';
        const { hp, hp_max: maxHp } = target.life;
        // 30 of 120 HP fills 25% of the bar, and HP above the maximum stops at 100%. A maximum of
        // 0 or negative HP counts as unknown: the bar is full but marked, and nothing is divided
        // by zero.
        const isKnown = maxHp > 0 && hp >= 0;
        setText(this.name, name);
        setText(this.level, level);
        setStyle(this.fill, 'width', `${isKnown ? Math.round(Math.min(hp / maxHp, 1) * 100) : 100}%`);
        bar.classList.toggle('unknown', !isKnown);
        setAttribute(bar, 'title', isKnown ? `${hp} / ${maxHp} HP` : 'HP not yet reported');
        const facts = [name, level && `level ${level}`, maxHp > 0 && `HP ${Math.max(0, hp)} / ${maxHp}`];
        setAttribute(element, 'aria-label', facts.filter(Boolean).join(', '));
        if (!neighbour) return;
        setStyle(element, '--left', `${Math.round(neighbour.right + GAP_PX)}px`);
        setStyle(element, '--top', `${Math.round(neighbour.top)}px`);
    }
}
