/** A skill's key in capitals, and what is left of it without its first words: the job that it belongs to. */
export function listSkillNames(key: string): string[] {
    const words = key.toUpperCase().split('_');
    return words.map((_, first) => words.slice(first).join('_'));
}
