/*
 * Presents a sensed monster as a list of facts, a table of damage by element and a drawn figure.
 * `setWindow` is the entry: it replaces the contents from one packet, sets the figure's look,
 * shows the window and starts the drawing, which `onRemove` stops. Values without a text appear as
 * plain numbers, so an unknown size or race still gives a readable row.
 */
import { getMonsterName } from '../../../db/lookups/maps';
import { getMessage } from '../../../db/lookups/messages';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { ObjectTypes } from '../../../entities/entityTypes';
import type { PacketOf } from '../../../network/hookPackets';
import type { PACKET } from '../../../network/packets/PACKET';
import { Renderer } from '../../../renderer/frame/Renderer';
import { createElement } from '../../../ui/kit/createElement';
import { emptyAfterStay } from '../../../ui/kit/emptyAfterStay';
import { Frame } from '../../../ui/kit/Frame';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import type { PlaceRule } from '../../../ui/window/holdPlace';
import { UIManager } from '../../../ui/window/UIManager';
import { Figure } from '../../kit/Figure';
import { findMonsterPage } from './findMonsterPage';
import styles from './Sense.css?raw';
import markup from './Sense.html?raw';

type MonsterInfo = PacketOf<typeof PACKET.ZC.MONSTER_INFO>;

const LABEL = { NAME: 407, LEVEL: 408, HP: 409, SIZE: 410, RACE: 411, MDEF: 412, ELEMENT: 413, DEF: 270 } as const;
/**
 * The position in each of these three lists is the value from the packet, so the order matters. An
 * element of 4 gives message 418, while 10 lies past the end and is shown as "10".
 */
const ELEMENT_MESSAGES = [414, 415, 416, 417, 418, 419, 420, 421, 422, 423];
const SIZE_MESSAGES = [443, 444, 445];
/**
 * The numbers don't simply ascend: race 0 has the last message, 2285, and race 1 goes on with
 * 2276.
 */
const RACE_MESSAGES = [2285, 2276, 2277, 2278, 2279, 2280, 2281, 2282, 2283, 2284];
/** The table of damage, row by row: the packet's field and the element's number. */
const DAMAGE_CELLS = [
    ['water', 1],
    ['wind', 4],
    ['dark', 7],
    ['earth', 2],
    ['poison', 5],
    ['mental', 8],
    ['fire', 3],
    ['saint', 6],
    ['undead', 9],
] as const;
const NORMAL_PERCENT = 100;
/**
 * `placeRule` uses it to centre the window: on a page 1280 pixels wide, the left edge is at (1280
 * - 280) / 2 = 500.
 */
const WIDTH = 280;

/** The text for a number, or the number itself when the list has no text for it. */
const nameOf = (messages: readonly number[], value: number): string =>
    value in messages ? getMessage(messages[value]) : String(value);

/** The name above a monster of this kind. There is one on the map, since the player has just sensed it. */
function findShownName(job: number): string | undefined {
    const isSensed = (unit: Entity) => unit.objecttype === ObjectTypes.TYPE_MOB && unit.job === job;
    // Units whose name is still empty are skipped, as another of the same kind may already have
    // one.
    return EntityManager.find((unit) => isSensed(unit) && unit.display.name !== '')?.display.name;
}

function createName(job: number): Node | string {
    const name = `${getMonsterName(job, findShownName(job))} `;
    const href = findMonsterPage(job);
    // Without a page the name stays a plain string, which `append` takes as well as a node. The
    // link opens in a new tab, and `noopener` denies that page access to this window.
    return href ? Object.assign(createElement('a', '', name), { href, target: '_blank', rel: 'noopener' }) : name;
}

function createFacts(monster: MonsterInfo): HTMLElement[] {
    const facts = [
        [LABEL.NAME, createName(monster.job)],
        [LABEL.SIZE, nameOf(SIZE_MESSAGES, monster.size)],
        [LABEL.LEVEL, String(monster.level)],
        [LABEL.RACE, nameOf(RACE_MESSAGES, monster.raceType)],
        [LABEL.HP, String(monster.hp)],
        [LABEL.MDEF, String(monster.mdefPower)],
        [LABEL.DEF, String(monster.def)],
        [LABEL.ELEMENT, nameOf(ELEMENT_MESSAGES, monster.property)],
    ] as const;
    // Labels and values become siblings in one flat list, label first, so the eight facts give
    // sixteen elements.
    return facts.flatMap(([label, content]) => {
        const value = createElement('span', 'value');
        value.append(content);
        return [createElement('span', 'label', getMessage(label)), value];
    });
}

function createDamageCell(element: number, percent: number): HTMLElement {
    const cell = createElement('span', '', `${nameOf(ELEMENT_MESSAGES, element)}: ${percent}`);
    // At exactly 100 the cell has no class. A value of 50 is marked "bad" and one of 150 "good".
    if (percent !== NORMAL_PERCENT) cell.className = percent < NORMAL_PERCENT ? 'bad' : 'good';
    return cell;
}

class SenseWindow extends GUIComponent {
    readonly frame = new Frame(this);
    private readonly figure = new Figure();
    override placeRule: PlaceRule = {
        // The place depends on the page's size. A height of 720 puts the top at (720 - 120) / 1.5
        // - 120 = 280.
        at: ({ width, height }) => ({ top: (height - 120) / 1.5 - 120, left: (width - WIDTH) / 2 }),
    };
    /**
     * Set in `init`, so it must not be used before the window has loaded.
     */
    private canvas!: HTMLCanvasElement;

    override render(): string {
        return markup;
    }

    override init(): void {
        emptyAfterStay(this, '.facts, .elements');
        this.canvas = this.query('canvas');
    }

    override onRemove(): void {
        Renderer.stop(this.drawPreview);
    }

    setWindow(monster: MonsterInfo): void {
        this.query('.facts').replaceChildren(...createFacts(monster));
        this.query('.elements').replaceChildren(
            ...DAMAGE_CELLS.map(([field, element]) => createDamageCell(element, monster.propertyTable[field])),
        );
        // The look is set before the drawing starts, so the first frame already shows this
        // monster.
        this.figure.setLook({ objecttype: ObjectTypes.TYPE_MOB, job: monster.job });
        this.show();
        Renderer.render(this.drawPreview);
    }

    /**
     * The figure is placed at the middle of the canvas's lower edge. The shift halves the width
     * and drops a fraction, since 125 would give 62.
     */
    private readonly drawPreview = (): void =>
        this.figure.draw(this.canvas, this.canvas.width >> 1, this.canvas.height);
}

/** The window with the data of a monster that the player has sensed with a skill. */
export const Sense = UIManager.addComponent(new SenseWindow('Sense', styles));
