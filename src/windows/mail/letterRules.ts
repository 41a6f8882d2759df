const POSTAGE_PER_ENTRY = 2500;
const POSTAGE_PERCENT = 2;

export const stripLeadingSign = (text: string): string => text.replace(/^[$%]/, '');

export const stripSignAndTabs = (text: string): string => stripLeadingSign(text).replaceAll('\t', '');

/** Reads a typed amount as a whole number. Anything empty, negative or not a number gives 0. */
export function readZeny(typed: string): number {
    const zeny = Math.floor(Number(typed.replaceAll(',', '')));
    return Number.isFinite(zeny) && zeny > 0 ? zeny : 0;
}

export const getPostage = (zeny: number, entryCount: number): number =>
    POSTAGE_PER_ENTRY * entryCount + Math.floor((zeny * POSTAGE_PERCENT) / 100);

/** "03 05 24" for the fifth of March 2024, by the device's clock. */
export function formatMailDate(seconds: number): string {
    const date = new Date(seconds * 1000);
    const fields = [date.getMonth() + 1, date.getDate(), date.getFullYear() % 100];
    return fields.map((field) => String(field).padStart(2, '0')).join(' ');
}
