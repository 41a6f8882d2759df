/*
 * Builds the dialog in which a player picks the skills for automatic fights. The dialog opens with
 * a loading text, and whenever a list arrives, its whole content is rebuilt from that list, group
 * by group. A tap goes to the shared `AutoSkills` object, and a tile never changes its own pressed
 * state: that comes with the next list.
 */
import { SkillInfo } from '../../../db/tables/skills/SkillInfo';
import { createButton, createElement } from '../../../ui/kit/createElement';
import { createDialogButton } from '../../hud/createHudButton';
import { Hud } from '../../hud/Hud';
import { replaceKeepingFocus } from '../../kit/replaceKeepingFocus';
import { showIcon } from '../../kit/showIcon';
import { type AutoSkill, type AutoSkills, SKILL_GROUPS } from './AutoSkills';

const INTRO = 'Tap a skill to turn it on or off for Auto-Battle. Skills run at your learned level.';

function createTile(skills: AutoSkills, skill: AutoSkill): HTMLElement {
    const { id, level, isOn } = skill;
    const info = SkillInfo[id];
    // The tile is marked busy only if `toggle` accepts the change. Nothing removes the mark,
    // because the next list brings new tiles.
    const toggle = () => skills.toggle(skill) && tile.setAttribute('aria-busy', 'true');
    const options = { className: 'hvl-skill-tile', attributes: { 'aria-pressed': isOn } };
    const tile: HTMLElement = createButton('', toggle, options);
    const icon = createElement('img');
    showIcon(icon, info?.Name);
    // For a skill without an entry in `SkillInfo`, the level also serves as the maximum. Skill 42
    // at level 3 then reads "3/3" and "Skill 42".
    tile.append(
        createElement('span', { className: 'hvl-skill-lv', text: `${level}/${info?.MaxLv || level}` }),
        icon,
        createElement('span', { className: 'hvl-skill-name', text: info?.SkillName || `Skill ${id}` }),
    );
    return tile;
}

function renderAutoSkills(content: HTMLElement, skills: AutoSkills, listed: readonly AutoSkill[]): void {
    // A group without skills keeps its heading and gets a short text instead of tiles.
    const sections = SKILL_GROUPS.flatMap(({ group, title }) => {
        const tiles = listed.filter((skill) => skill.group === group).map((skill) => createTile(skills, skill));
        const none = { className: 'hvl-combat-empty', text: 'None available for your job yet.' };
        const grid = createElement('div', { className: 'hvl-skill-grid' }, ...tiles);
        if (tiles.length === 0) grid.append(createElement('p', none));
        return [createElement('h3', { text: title }), grid];
    });
    replaceKeepingFocus(content, createElement('p', { className: 'hvl-skills-intro', text: INTRO }), ...sections);
}

/** Opens the panel that turns the skills for automatic fights on and off. */
export function openSkillsPanel(skills: AutoSkills, goBack: () => void): void {
    const panel = Hud.openDialog('Auto Skills');
    panel.classList.add('hvl-skills-panel');
    const content = createElement('div', { className: 'hvl-skills-content' });
    // The listener is added before the request in the next statement, so that a quick reply finds
    // it.
    Hud.dialogs.whileOpen.add(skills.onList((listed) => renderAutoSkills(content, skills, listed)));
    content.append(createElement('p', { text: skills.request() ? 'Loading your skills…' : 'Enter the game first.' }));
    panel.append(content, createDialogButton('Back', 'semi', goBack));
}
