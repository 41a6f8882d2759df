import { getMessage } from '../../db/lookups/messages';

/** A chant is heard only from who has spoken more lines in public than this. */
const SILENT_LINES = 7;
const MESSAGE = { CALL: 790, BEFORE_NAME: 791, AFTER_NAME: 792, PLEA: 793 };

export interface Chanter {
    readonly name: string;
    readonly isSuperNovice: boolean;
    readonly experience: number;
    readonly nextExperience: number;
}

/** Three lines and any fourth, by which a super novice at a round tenth of a level calls for help. */
export class SuperNoviceChant {
    private publicLines = 0;
    private step = 0;

    /** Takes every line that is no whisper. True when it completes the chant. */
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
