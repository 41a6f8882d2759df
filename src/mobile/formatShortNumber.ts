const UNITS = [
    [1_000_000_000, 'b'],
    [1_000_000, 'm'],
    [1_000, 'k'],
] as const;

/** An amount in few characters, never rounded up: 1,999 is "1.9k". What is no amount is "0". */
export function formatShortNumber(value: number | string): string {
    const amount = Math.floor(Number(String(value).replaceAll(',', '')));
    if (!Number.isFinite(amount) || amount < 0) return '0';
    const unit = UNITS.find(([size]) => amount >= size);
    return unit ? `${Math.floor(amount / (unit[0] / 10)) / 10}${unit[1]}` : String(amount);
}
