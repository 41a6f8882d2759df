/**
 * Lists a skill's name in capitals, then the same name without its first word, without its first two, and so on. The
 * first words often name the skill's job.
 */
export function listSkillNames(key: string): string[] {
    const words = key.toUpperCase().split('_');
    return words.map((_, first) => words.slice(first).join('_'));
}
