import { Client } from '../src/core/files/Client';
import { SkillInfo } from '../src/db/tables/skills/SkillInfo';
import { SkillTree } from '../src/db/tables/skills/SkillTree';
import { cooldowns } from '../src/player/skills/cooldowns';
import { hotkeys } from '../src/player/skills/hotkeys';
import { playerSkills } from '../src/player/skills/skillBooks';
import { Renderer } from '../src/renderer/frame/Renderer';
import { ShortCut } from '../src/windows/skills/ShortCut/ShortCut';
import { SkillList } from '../src/windows/skills/SkillList/SkillList';

// Times the page's work in a frame, from its first callback until it is painted: while a cooldown is drawn in each of
// the hotkey bar's 36 slots, and while the pointer moves to another skill of a full tree in every frame. An idle frame
// is the yardstick.

const FIRST_ID = 30_000;
const TREE_CELLS = 42;
const SLOTS = 36;
const FRAMES = 60;
const ROUNDS = 7;
const FRAME_MS = 17;

const median = (values: readonly number[]) => [...values].sort((a, b) => a - b)[values.length >> 1];

const canvas = Object.assign(document.createElement('canvas'), { width: 24, height: 24 });
canvas.getContext('2d')!.fillRect(4, 4, 16, 16);
const icon = canvas.toDataURL();
Client.loadFile = (path, onload) => void (path.includes('item/') && onload?.(icon as never));

// Each skill requires the one before it, so that the last one highlights the whole tree.
const ids = Array.from({ length: TREE_CELLS }, (_, cell) => FIRST_ID + cell);
SkillTree[0] = { list: 1, beforeJob: null, ...Object.fromEntries(ids.map((id, cell) => [id, cell])) };
for (const id of ids) {
    const lists = { SpAmount: [], AttackRange: [] };
    SkillInfo[id] = { Name: 'icon', SkillName: `Skill ${id}`, MaxLv: 5, bSeperateLv: true, ...lists };
    if (id > FIRST_ID) SkillInfo[id]._NeedSkillList = [[id - 1, 2]];
}

/** Runs first in every frame, because it requests the next frame before any other code does. */
let onFrame = () => {};
function leadFrames(): void {
    requestAnimationFrame(leadFrames);
    onFrame();
}

async function timeFrames(act?: (frame: number) => void): Promise<number> {
    const { port1, port2 } = new MessageChannel();
    let totalMs = 0;
    for (let frame = 0; frame < FRAMES; frame++) {
        let startedAt = 0;
        onFrame = () => {
            onFrame = () => {};
            startedAt = performance.now();
            Renderer.tick += FRAME_MS;
            act?.(frame);
            port2.postMessage(0);
        };
        await new Promise((resolve) => {
            port1.onmessage = resolve;
        });
        totalMs += performance.now() - startedAt;
    }
    port1.close();
    return totalMs / FRAMES;
}

const { log } = console;
console.log = () => {};
leadFrames();
SkillList.selectSpecificUIVersion(20090601);
SkillList.frame.record.mini = false;
SkillList.show();
playerSkills.setSkills(ids.map((SKID) => ({ SKID, type: 1, level: 2, spcost: 1, attackRange: 1, upgradable: 1 })));
ShortCut.frame.record.size = 4;
ShortCut.append();
hotkeys.setList(ids.slice(0, SLOTS).map((ID) => ({ isSkill: true, ID, count: 1 })));

const icons = SkillList.queryAll('.skillCol .icon');
const point = (type: string, at: number) => icons[at % TREE_CELLS].dispatchEvent(new Event(type, { bubbles: true }));
const cases = {
    [`${SLOTS} running sweeps`]: (frame: number) => frame === 0 && cooldowns.start((FRAMES - 1) * FRAME_MS),
    [`the pointer moving over a tree of ${TREE_CELLS} skills`]: (frame: number) => {
        point('mouseout', frame);
        point('mouseover', frame + 1);
    },
};
for (const [name, act] of Object.entries(cases)) {
    const [idle, busy]: number[][] = [[], []];
    for (let round = 0; round < ROUNDS; round++) {
        idle.push(await timeFrames());
        busy.push(await timeFrames(act));
    }
    const ratio = median(busy.map((ms, round) => ms / idle[round])).toFixed(1);
    const times = `${median(busy).toFixed(2)} against ${median(idle).toFixed(2)} ms`;
    log(`Skills: a frame with ${name} takes ${ratio} times an idle one (${times})`);
}
