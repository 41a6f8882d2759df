import { getMessage } from '../../db/lookups/messages';

/** Number of public lines that a player must exceed before a chant counts. */
const SILENT_LINES = 7;
const MESSAGE = { CALL: 790, BEFORE_NAME: 791, AFTER_NAME: 792, PLEA: 793 };

export interface Chanter {
    readonly name: string;
    readonly isSuperNovice: boolean;
    readonly experience: number;
    readonly nextExperience: number;
}

/**
 * The chant of super novices: three fixed lines and any fourth one. It calls for help when the experience is at a full
 * tenth of the level.
 */
export class SuperNoviceChant {
    private publicLines = 0;
    private step = 0;

    /** Checks a line that is no whisper. Returns true if it completes the chant. */
    hear(text: string, isPublic: boolean, { name, isSuperNovice, experience, nextExperience }: Chanter): boolean {
        if (isPublic) this.publicLines++;
        const isAtTenth = Math.floor((experience * 1000) / nextExperience) % 100 === 0;
        if (this.publicLines <= SILENT_LINES || !isSuperNovice || !isAtTenth) return false;
        const lines = [
            getMessage(MESSAGE.CALL),
            `${getMessage(MESSAGE.BEFORE_NAME)} ${name} ${getMessage(MESSAGE.AFTER_NAME)}`,
            getMessage(MESSAGE.PLEA),
        ];
        const { step } = this;
        if (text === lines[0]) this.step = 1;
        else this.step = text === lines[step] ? step + 1 : 0;
        return step === lines.length && this.step === 0;
    }
}
