const FLASH_RISE_MS = 50;
const FLASH_MS = 350;
const FLASH_LIGHT = 0.8;
/** The length of a first, shorter flash, which comes before some flashes. */
const FIRST_FLASH_MS = 80;
const FIRST_FLASH_LIGHT = 0.6;
const SECOND_FLASH_MS = 160;
const DOUBLE_CHANCE = 0.4;
const EARLIEST_MS = 5000;
const LATEST_MS = 60_000;

const flashLight = (ms: number) =>
    FLASH_LIGHT * (ms < FLASH_RISE_MS ? ms / FLASH_RISE_MS : 1 - (ms - FLASH_RISE_MS) / (FLASH_MS - FLASH_RISE_MS));

const scheduleAfter = (now: number) => now + EARLIEST_MS + Math.random() * (LATEST_MS - EARLIEST_MS);

/** Decides when lightning flashes. */
export class Lightning {
    private isFlashing = false;
    private nextTime: number;
    private startTime = 0;
    private isDouble = false;

    constructor(now: number) {
        this.nextTime = scheduleAfter(now);
    }

    /** Starts a flash if it is time for one. Returns whether it did. */
    strike(now: number): boolean {
        if (this.isFlashing || now < this.nextTime) return false;
        this.isFlashing = true;
        this.startTime = now;
        this.isDouble = Math.random() < DOUBLE_CHANCE;
        this.nextTime = scheduleAfter(now);
        return true;
    }

    /** The brightness of the current flash, 0 to 1. Undefined between flashes. */
    getLight(now: number): number | undefined {
        if (!this.isFlashing) return undefined;
        let ms = now - this.startTime;
        if (this.isDouble) {
            if (ms < FIRST_FLASH_MS) return FIRST_FLASH_LIGHT * (1 - ms / FIRST_FLASH_MS);
            if (ms < SECOND_FLASH_MS) return 0;
            ms -= SECOND_FLASH_MS;
        }
        if (ms < FLASH_MS) return flashLight(ms);
        this.isFlashing = false;
        return undefined;
    }
}
