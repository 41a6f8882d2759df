import { Emitter } from '../../../core/Emitter';
import type { ServiceReply } from '../../../player/chat/readServiceReply';
import { ServiceCommands } from '../../kit/ServiceCommands';

export const MAX_RADIUS_CELLS = 14;

export const MODES = {
    auto: { name: 'Auto', description: 'Auto-move + attack' },
    semi: { name: 'Semi-Auto', description: 'Fight nearby targets' },
} as const;
type AutoBattleMode = keyof typeof MODES;

export interface MonsterKind {
    /** The job id of the monsters. */
    readonly id: number;
    readonly name: string;
}

export const ALL_MONSTERS: MonsterKind = { id: 0, name: 'All Monsters' };

interface AutoBattleLinks {
    /** Sends a chat command. False when it can't be sent now. */
    command(text: string): boolean;
    message(text: string): void;
}

/** The player's choices for automatic fights, and whether the server is fighting for the player as far as is known. */
export class AutoBattle {
    kind = ALL_MONSTERS;
    radius = MAX_RADIUS_CELLS;
    mode: AutoBattleMode = 'semi';
    isActive = false;

    private readonly links: AutoBattleLinks;
    private readonly changed = new Emitter();
    /** Tells when the mode or `isActive` has changed. */
    readonly onChange = this.changed.on;

    constructor(links: AutoBattleLinks) {
        this.links = links;
    }

    setMode(mode: AutoBattleMode): void {
        this.mode = mode;
        this.changed.emit();
    }

    /** Chooses all monsters again, since the next map has other kinds. */
    forgetTarget(): void {
        this.kind = ALL_MONSTERS;
    }

    /** Asks the server to fight. False when the request couldn't be sent; nothing changes then. */
    start(kind = this.kind): boolean {
        if (!this.links.command(ServiceCommands.combatStart(kind.id, this.radius, this.mode))) return false;
        this.kind = kind;
        this.setActive(true);
        this.links.message(`${MODES[this.mode].name} requested: ${kind.name}.`);
        return true;
    }

    stop(): void {
        if (!this.links.command(ServiceCommands.combatStop)) return;
        this.setActive(false);
        this.links.message('Auto-Battle stop requested.');
    }

    hear({ notice, text }: ServiceReply<'autoBattleNotice'>): void {
        if (notice === 'target') this.setMode(text.startsWith(MODES.semi.name) ? 'semi' : 'auto');
        this.setActive(notice === 'target');
        if (notice === 'refused') this.links.message(text);
    }

    setActive(isActive: boolean): void {
        if (isActive === this.isActive) return;
        this.isActive = isActive;
        this.changed.emit();
    }
}
