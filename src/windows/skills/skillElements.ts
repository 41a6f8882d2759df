import { SkillInfo } from '../../db/tables/skills/SkillInfo';
import { showPicture } from '../../ui/kit/showPicture';

const CELL_NAME_LENGTH = 7;

const arrowMarkup = (name: string, side: string, label: string) =>
    `<ui-button class="${name}" aria-label="${label}" bg="basic_interface/arw_${side}.bmp"></ui-button>`;
const levelMarkup = (label: string, isByLevel: boolean) => {
    const current = `${label}<span class="current"></span>`;
    const levels = `<span>${current} / <span class="max"></span></span>`;
    const choice = arrowMarkup('currentDown', 'left', 'Lower') + levels + arrowMarkup('currentUp', 'right', 'Higher');
    return `<div class="level">${isByLevel ? choice : current}</div>`;
};
const LEVEL_UP = `<ui-button class="levelup" aria-label="Level up" bg="basic_interface/skill_up_a.bmp"
    hover="basic_interface/skill_up_b.bmp" down="basic_interface/skill_up_c.bmp"></ui-button>`;

/** The values that a row or a cell shows for its skill. */
interface SkillLook {
    readonly level: number;
    readonly chosenLevel: number;
    /** The cost in spell points; undefined for a passive skill. */
    readonly spCost: number | undefined;
    readonly canRaise: boolean;
}

/** Makes a skill's icon the background of an element. */
function showSkillIcon(element: HTMLElement, skillId: number): void {
    const info = SkillInfo[skillId];
    showPicture(element, info && `item/${info.Name}.bmp`);
}

function write(element: HTMLElement, selector: string, text: string | number): void {
    const part = element.querySelector(selector);
    if (part) part.textContent = String(text);
}

function createSkillElement(tag: string, skillId: number, name: string, markup: string): HTMLElement {
    const element = document.createElement(tag);
    element.className = `skill id${skillId}`;
    element.dataset.index = String(skillId);
    element.draggable = true;
    element.innerHTML = markup;
    write(element, '.name', name);
    for (const icon of element.querySelectorAll<HTMLElement>('.icon')) showSkillIcon(icon, skillId);
    return element;
}

export function createSkillRow(skillId: number): HTMLElement {
    const { SkillName = '', bSeperateLv = false } = SkillInfo[skillId] ?? {};
    const markup = `<td><div class="icon"></div></td><td class="levelupcontainer">${LEVEL_UP}</td>
        <td class="selectable"><div class="name"></div>${levelMarkup('Lv : ', bSeperateLv)}</td>
        <td class="selectable"><div class="consume"></div></td>`;
    return createSkillElement('tr', skillId, SkillName, markup);
}

export function createSkillCell(skillId: number): HTMLElement {
    const { SkillName = '', bSeperateLv = false } = SkillInfo[skillId] ?? {};
    const markup = `<div class="icon"></div><div class="levelupcontainer"></div>
        <div class="name"></div><div class="selectable">${levelMarkup('', bSeperateLv)}</div>`;
    const cell = createSkillElement('div', skillId, `${SkillName.slice(0, CELL_NAME_LENGTH)}...`, markup);
    // The whole name, for stylesheets that give the cells more room.
    cell.querySelector('.name')?.setAttribute('data-whole', SkillName);
    return cell;
}

export function showSkillLook(element: HTMLElement, { level, chosenLevel, spCost, canRaise }: SkillLook): void {
    const isPassive = spCost === undefined;
    element.classList.toggle('disabled', level === 0);
    element.classList.toggle('passive', level > 0 && isPassive);
    element.classList.toggle('active', level > 0 && !isPassive);
    write(element, '.current', chosenLevel);
    write(element, '.max', level);
    write(element, '.consume', isPassive ? 'Passive' : `Sp : ${spCost}`);
    element.querySelector('.levelup')?.toggleAttribute('hidden', !canRaise);
}
