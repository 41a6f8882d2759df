const SUFFIXES = ['', '_true', '_brd', '_Brindle'];

/** The names under which servers ship a file, in the order in which they are tried. */
export function listAliases(path: string): string[] {
    const base = path.replace(/\.lu[ab]$/i, '');
    return SUFFIXES.flatMap((suffix) => [`${base}${suffix}.lub`, `${base}${suffix}.lua`]);
}
