import { type PacketWriter, packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';
import type { Unit } from '../../world/Unit';

const CANCEL = 255;
const NO_CUT_IN = 255;

type Answer = number | string | undefined;

/** The answer for which a conversation waits. */
interface Question {
    readonly requestId: number;
    readonly npcId: number;
    readonly resolve: (answer: Answer) => void;
}

/** An NPC's side of a conversation. One that the player cancels or walks out of simply never goes on. */
export class Talk {
    readonly player: Player;
    readonly npc: Unit;
    private readonly questions: Map<Player, Question>;

    constructor(player: Player, npc: Unit, questions: Map<Player, Question>) {
        this.player = player;
        this.npc = npc;
        this.questions = questions;
    }

    say(...lines: readonly string[]): void {
        for (const line of lines) this.player.send(packet(0x00b4, -1).u32(this.npc.id).text(line));
    }

    async next(...lines: readonly string[]): Promise<void> {
        this.say(...lines);
        await this.ask(packet(0x00b5, 6).u32(this.npc.id), 0x00b9);
    }

    async close(...lines: readonly string[]): Promise<void> {
        this.say(...lines);
        await this.ask(packet(0x00b6, 6).u32(this.npc.id), 0x0146);
    }

    /** Shows a menu. Returns the index of the chosen entry. */
    async menu(...choices: readonly string[]): Promise<number> {
        return Number(await this.ask(packet(0x00b7, -1).u32(this.npc.id).text(choices.join(':')), 0x00b8)) - 1;
    }

    async askNumber(...lines: readonly string[]): Promise<number> {
        this.say(...lines);
        return Number(await this.ask(packet(0x0142, 6).u32(this.npc.id), 0x0143));
    }

    async askText(...lines: readonly string[]): Promise<string> {
        this.say(...lines);
        return String(await this.ask(packet(0x01d4, 6).u32(this.npc.id), 0x01d5));
    }

    /**
     * Shows a picture: at the lower left with the place 0, at the lower right with 2. Without a name, the picture is
     * removed.
     */
    cutIn(name = '', place = NO_CUT_IN): void {
        this.player.send(packet(0x01b3, 67).text(name, 64).u8(place));
    }

    /** Adds a mark that stays on the mini map. */
    mark(id: number, [x, y]: readonly number[], colour: number): void {
        this.player.send(packet(0x0144, 23).u32(this.npc.id).i32(1, x, y).u8(id).u32(colour));
    }

    emote(emotion: number): void {
        this.npc.sendAround(packet(0x00c0, 7).u32(this.npc.id).u8(emotion));
    }

    private ask(question: PacketWriter, requestId: number): Promise<Answer> {
        this.player.send(question);
        return new Promise((resolve) => this.questions.set(this.player, { requestId, npcId: this.npc.id, resolve }));
    }
}

/** Conversations in the dialog box: `talk: world.use(dialogs).script(async (talk) => …)`. */
export const dialogs = subject((world) => {
    const questions = new Map<Player, Question>();
    world.ready.on((player) => questions.delete(player));

    function answer(player: Player, requestId: number, npcId: number, given?: Answer): void {
        const question = questions.get(player);
        if (question?.requestId !== requestId || question.npcId !== npcId) return;
        questions.delete(player);
        if (requestId !== 0x00b8 || given !== CANCEL) question.resolve(given);
    }

    return {
        requests: [
            [0x00b9, 6, (player, r) => answer(player, 0x00b9, r.u32())],
            [0x0146, 6, (player, r) => answer(player, 0x0146, r.u32())],
            [0x00b8, 7, (player, r) => answer(player, 0x00b8, r.u32(), r.u8())],
            [0x0143, 10, (player, r) => answer(player, 0x0143, r.u32(), r.i32())],
            [0x01d5, -1, (player, r) => answer(player, 0x01d5, r.u32(), r.text())],
        ],
        script: (run: (talk: Talk) => Promise<void>) => (player: Player, npc: Unit) => {
            run(new Talk(player, npc, questions)).catch((error) => console.error(`${npc.name} broke off:`, error));
        },
    };
});
