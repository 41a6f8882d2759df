// Runs on the studio's page, and lays its pictures out under their names.
import { EffectIds } from '../../src/db/tables/skills/EffectIds';
import { SKID } from '../../src/db/tables/skills/SKID';
import { SkillUnitType } from '../../src/db/tables/skills/SkillUnitType';
import { EffectManager } from '../../src/effects/EffectManager';
import { EffectTable } from '../../src/effects/table/EffectTable';
import { ItemEffectTable } from '../../src/effects/table/ItemEffectTable';
import { ELEMENTS, type ElementName } from '../../src/effects/table/looks/elements';
import { SHAPES, type ShapeName } from '../../src/effects/table/looks/shapes';
import { SkillEffectTable } from '../../src/effects/table/SkillEffectTable';
import { UnitGroundEffectTable } from '../../src/effects/table/UnitGroundEffectTable';
import { Renderer } from '../../src/renderer/frame/Renderer';
import { CASTER, film, type GroundName, openStudio, rehearse, type Scene, TARGET } from './effectStudio';

/**
 * Hits come this long after the start of a scene. The studio films 1500 ms, so 1050 ms remain for
 * what begins with the hit.
 */
const HIT_MS = 450;
const CAPTION_HEIGHT = 13;
/**
 * Owners of ground units count up from here, clear of the ids 1 and 2 of the two figures.
 */
const FIRST_UNIT = 100;

interface Subject extends Scene {
    readonly name: string;
}

/**
 * The ids become text because the keys of the effect table are read as text. If two names share an
 * id, the later one is kept.
 */
const namesByEffect = new Map(Object.entries(EffectIds).map(([name, id]) => [String(id), name]));
const nameOf = (key: string) => (namesByEffect.has(key) ? `${key} ${namesByEffect.get(key)}` : key);

/** Shows all effects of a skill, from the cast to the hit, as if the server had reported each of them. */
function useSkill(skillId: number): void {
    // The tick is read when the scene is played. The studio sets it to its own time with each
    // frame.
    const hitTick = Renderer.tick + HIT_MS;
    EffectManager.spamSkillCast(skillId, CASTER, null, TARGET);
    const { hitEffectId, beforeHitEffectId, beforeHitEffectIdOnCaster } = SkillEffectTable[skillId] ?? {};
    // A skill that has none of these three effects skips the reports around the hit, and goes on
    // with its main effect and its success.
    if (hitEffectId || beforeHitEffectId || beforeHitEffectIdOnCaster) {
        EffectManager.spamSkillBeforeHit(skillId, TARGET, Renderer.tick, CASTER, hitTick);
        EffectManager.spamSkillHit(skillId, TARGET, hitTick, CASTER);
        EffectManager.spamSkillRelease(skillId, TARGET, Renderer.tick, CASTER);
    }
    EffectManager.spamSkill(skillId, TARGET, null, hitTick, CASTER);
    EffectManager.spamSkillSuccess(skillId, TARGET, null, CASTER);
}

/** Shows what a skill leaves on the ground, on three by three cells. */
function listUnit(type: number): Subject {
    // The cells run from 12 to 14 across and from 11 to 13 up. For example, i = 5 gives the cell
    // 14, 12.
    const cells = Array.from({ length: 9 }, (_, i) => [12 + (i % 3), 11 + Math.floor(i / 3)]);
    const units = cells.map((_, i) => FIRST_UNIT + i);
    return {
        name: Object.entries(SkillUnitType).find(([, id]) => id === type)?.[0] ?? String(type),
        act() {
            // Each cell has an owner of its own, 100 to 108. The same ids are returned as units,
            // because the studio clears a scene by its owners and would otherwise leave the cells
            // for the next picture.
            for (const [i, [x, y]] of cells.entries()) EffectManager.spamSkillZone(type, x, y, units[i], CASTER);
        },
        units,
    };
}

function listLook(element: ElementName, shape: ShapeName): Subject {
    const effectId = `${element} ${shape}`;
    // The manager is asked for an effect by its id, so the look has to be entered in the table
    // first. This happens while the list is made, also for looks that the pattern then leaves out.
    EffectTable[effectId] = SHAPES[shape](ELEMENTS[element]);
    const request = { effectId, ownerAID: TARGET, otherAID: CASTER };
    // The start is reckoned inside the function, because the studio's time has moved on by the
    // time the scene is played, and differs between rehearsal and film.
    return { name: effectId, act: () => EffectManager.spam({ ...request, startTick: Renderer.tick + HIT_MS }) };
}

/**
 * Functions instead of finished lists, so that only the wanted kind is built. Otherwise the looks
 * would be entered in the effect table each time, and would appear among the effects too.
 */
const KINDS: Readonly<Record<string, () => Subject[]>> = {
    looks: () =>
        (Object.keys(SHAPES) as ShapeName[]).flatMap((shape) =>
            (Object.keys(ELEMENTS) as ElementName[]).map((element) => listLook(element, shape)),
        ),
    effects: () =>
        Object.keys(EffectTable).map((key) => ({
            name: nameOf(key),
            act: () =>
                EffectManager.spam({
                    effectId: key,
                    ownerAID: TARGET,
                    otherAID: CASTER,
                    startTick: Renderer.tick + HIT_MS,
                }),
        })),
    skills: () =>
        Object.entries(SKID)
            .filter(([, id]) => SkillEffectTable[id])
            .map(([name, id]) => ({ name, act: () => useSkill(id) })),
    units: () => Object.keys(UnitGroundEffectTable).map(Number).map(listUnit),
    /** The glow over dropped items. As in the game, its position is far below the item. */
    drops: () =>
        Object.entries(EffectIds)
            .filter(([name]) => name.startsWith('DROPEFFECT'))
            .map(([name, effectId]) => {
                // The target owns the glow, so the studio can remove it by its owner after
                // filming, although it is asked to persist.
                const request = { effectId, ownerAID: TARGET, position: [13, 11, -7.5], persistent: true };
                return { name, act: () => EffectManager.spam(request) };
            }),
    items: () => {
        // Items with the same effect are drawn once. The map keeps the last of them, so if items
        // 501 and 502 share an effect, the caption names 502.
        const byEffect = new Map(Object.entries(ItemEffectTable).map(([id, record]) => [record?.effectId, Number(id)]));
        return [...byEffect].map(([effectId, id]) => ({
            name: `${id}: ${nameOf(String(effectId))}`,
            act: () => EffectManager.spamItem(id, CASTER),
        }));
    },
};

interface SheetOrder {
    readonly kind: string;
    /** A regular expression for the names to draw. Upper and lower case are the same. */
    readonly pattern: string;
    readonly grounds: readonly GroundName[];
    /** Number of pictures of each subject, at different times. */
    readonly moments: number;
    readonly side: number;
    readonly sharpness: number;
    readonly columns: number;
    readonly rows: number;
}

/** Draws the sheets. Returns them as addresses of pictures, with the names of the effects that show nothing. */
export async function drawSheets(order: SheetOrder): Promise<{ sheets: string[]; unseen: string[] }> {
    const { kind, pattern, grounds, moments, side, sharpness, columns, rows } = order;
    await openStudio(side, sharpness);
    // An empty pattern matches each name. The pattern is tested against the caption, which for
    // effects holds the key and then the name.
    const subjects = KINDS[kind]().filter(({ name }) => new RegExp(pattern, 'i').test(name));
    const unseen: string[] = [];
    const sheets: string[] = [];
    // Columns count pictures, not subjects. With 10 columns and 5 moments a row holds 2 subjects.
    // With 12 moments it still holds one, and the sheet grows wider than asked.
    const perRow = Math.max(1, Math.floor(columns / moments));
    const height = side + CAPTION_HEIGHT;
    const canvas = document.createElement('canvas');
    const context = canvas.getContext('2d')!;
    for (let first = 0; first < subjects.length; first += perRow * rows) {
        const page = subjects.slice(first, first + perRow * rows);
        // A new size empties the canvas and resets its context. That is why the font is set again
        // for each sheet, and why the background is filled with the default black although the
        // captions before it were white.
        canvas.width = perRow * moments * side;
        canvas.height = Math.ceil(page.length / perRow) * height;
        context.fillRect(0, 0, canvas.width, canvas.height);
        context.font = '10px sans-serif';
        // Must come before filming, or the first pictures would lack textures that are still
        // loading.
        await rehearse(page);
        for (const [i, subject] of page.entries()) {
            const { name } = subject;
            const x = (i % perRow) * moments * side;
            const y = Math.floor(i / perRow) * height;
            // Grounds take turns over all sheets, not within each one. Of five grounds, the
            // subject with index 7 gets the one with index 2.
            const on = grounds[(first + i) % grounds.length];
            const shots = await film(subject, on, moments);
            for (const [moment, { picture }] of shots.entries()) context.drawImage(picture, x + moment * side, y);
            // Counts effect objects instead of changed pixels, so an effect that is merely faint
            // is not reported. It has to be absent from each of the moments.
            if (shots.every(({ parts }) => parts === 0)) unseen.push(name);
            context.fillStyle = '#fff';
            // The last argument squeezes a long name into the width of its own pictures, 146
            // pixels for one picture of 150.
            context.fillText(name, x + 2, y + height - 3, moments * side - 4);
        }
        // Read out before the next round, which uses the same canvas again.
        sheets.push(canvas.toDataURL('image/png'));
    }
    return { sheets, unseen };
}
