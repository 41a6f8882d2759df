import { stripColorCodes } from '../../../core/text/formatText';
import type { DialogAnswer, DialogInterceptor, DialogPacket } from '../../../engine/handlers/npcs/NpcHandlers';

const TITLE = '[Daily Login Rewards]';
const REWARD_PICTURE = /^hvl_daily_\d\d(_v\d\d)?(\.bmp)?$/i;
const MENU_CANCELLED = 255;
const PANEL_DELAY_MS = 150;

const STAGES = { MENU_LIST: 'menu', CLOSE_DIALOG: 'close', WAIT_DIALOG: 'next' } as const;
/** The kind of answer that the server waits for. With `text` it waits for none. */
type Stage = 'text' | (typeof STAGES)[keyof typeof STAGES];

interface Conversation {
    /** The id of the NPC; 0 until its title line has arrived. */
    id: number;
    hasTitle: boolean;
    stage: Stage;
    /** True when the player or the app has closed the conversation's window. */
    isDismissed: boolean;
    /** True when the conversation is over for the app. */
    isSettled: boolean;
    /** True when the NPC's window shows the conversation. */
    isInBox: boolean;
    readonly replied: Set<Stage>;
}

export interface RewardOverlayView {
    showPicture(imageName: string): void;
    showCloseButton(): void;
    clearPicture(): void;
    /** Removes the calendar picture and the close button. */
    clear(): void;
}

interface DailyRewardLinks {
    readonly overlay: RewardOverlayView;
    answer(given: DialogAnswer): void;
    closeNpcWindows(npcId: number): void;
    after(delayMs: number, task: () => void): () => void;
    /**
     * Opens the Rewards panel at the end of the conversation, which the player then doesn't see. Without this function,
     * the conversation is shown under the calendar picture.
     */
    readonly openPanel?: () => void;
}

/** Recognises the conversation about the daily login reward, and answers it for the player. */
export class DailyRewardTalk implements DialogInterceptor {
    private readonly links: DailyRewardLinks;
    private talk: Conversation | undefined;
    private stopPanelTimer: (() => void) | undefined;

    constructor(links: DailyRewardLinks) {
        this.links = links;
    }

    take(packet: DialogPacket): boolean {
        if (packet.kind === 'SHOW_IMAGE') return this.takePicture(packet.imageName);
        if (packet.kind === 'SAY_DIALOG') this.readLine(packet.NAID, packet.msg);
        const { talk } = this;
        if (talk?.id !== packet.NAID) return false;
        if (packet.kind === 'CLOSE_SCRIPT') {
            this.links.overlay.clear();
            talk.isSettled = true;
            return false;
        }
        if (packet.kind !== 'SAY_DIALOG') talk.stage = STAGES[packet.kind];
        const { openPanel } = this.links;
        if (openPanel && talk.hasTitle) this.lead(talk, packet.kind, openPanel);
        else if (talk.isDismissed) this.answer(talk);
        else return this.leaveToWindows(talk);
        return true;
    }

    sent(given: DialogAnswer): void {
        const { talk } = this;
        if (!talk?.id || given.NAID !== talk.id) return;
        if (given.kind === 'CLOSE_DIALOG' || (given.kind === 'CHOOSE_MENU' && given.num === MENU_CANCELLED)) {
            talk.isDismissed = talk.isSettled = true;
            this.links.overlay.clear();
        } else if (given.kind === 'CHOOSE_MENU') {
            talk.stage = 'text';
        }
    }

    onBoxRemoved(): void {
        if (this.talk?.isInBox) this.links.overlay.clear();
    }

    dismiss(): void {
        const { talk, links } = this;
        if (!talk || talk.isDismissed) return;
        talk.isDismissed = true;
        links.overlay.clear();
        if (talk.id) links.closeNpcWindows(talk.id);
        this.answer(talk);
    }

    reset(): void {
        this.stopPanelTimer?.();
        this.links.overlay.clear();
        this.talk = undefined;
    }

    private begin(): Conversation {
        this.reset();
        const flags = { hasTitle: false, isDismissed: false, isSettled: false, isInBox: false };
        this.talk = { id: 0, stage: 'text', replied: new Set(), ...flags };
        if (!this.links.openPanel) this.links.overlay.showCloseButton();
        return this.talk;
    }

    private takePicture(imageName: string): boolean {
        const { overlay, openPanel } = this.links;
        overlay.clearPicture();
        if (!REWARD_PICTURE.test(imageName)) {
            if (imageName) this.reset();
            return false;
        }
        const talk = !this.talk || this.talk.isSettled ? this.begin() : this.talk;
        if (!openPanel && !talk.isDismissed) overlay.showPicture(imageName);
        return true;
    }

    private readLine(npcId: number, line: string): void {
        const { talk } = this;
        if (stripColorCodes(line).trim() === TITLE) {
            const titled = !talk || (talk.isSettled && talk.hasTitle) ? this.begin() : talk;
            titled.hasTitle = true;
            titled.id = npcId;
        } else if (talk && (talk.isSettled || talk.id !== npcId)) {
            this.reset();
        }
    }

    /**
     * Answers every question, since no window shows the conversation. Otherwise the server would keep the character in
     * it.
     */
    private lead(talk: Conversation, kind: DialogPacket['kind'], openPanel: () => void): void {
        if (kind === 'WAIT_DIALOG') this.links.answer({ kind: 'REQ_NEXT_SCRIPT', NAID: talk.id });
        else if (talk.isDismissed) this.answer(talk);
        else if (kind !== 'SAY_DIALOG') {
            this.dismiss();
            if (kind === 'MENU_LIST') this.stopPanelTimer = this.links.after(PANEL_DELAY_MS, openPanel);
        }
    }

    private leaveToWindows(talk: Conversation): false {
        talk.isInBox = true;
        if (!this.links.openPanel) this.links.overlay.showCloseButton();
        return false;
    }

    private answer({ id: NAID, stage, replied }: Conversation): void {
        if (!NAID || replied.has(stage)) return;
        replied.add(stage);
        if (stage === 'menu') this.links.answer({ kind: 'CHOOSE_MENU', NAID, num: MENU_CANCELLED });
        else if (stage === 'close') this.links.answer({ kind: 'CLOSE_DIALOG', NAID });
    }
}
