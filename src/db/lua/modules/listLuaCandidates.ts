/*
 * Turns the name in a Lua request into an ordered list of paths or addresses to try, without
 * checking whether they exist. File names are tried literally first and then go through the module
 * rules, so both kinds share the templates and the remote base. Earlier entries win, and repeats
 * keep their first place.
 */
import { applyTemplate, dedupeArray, isRemoteUrl, normalizeVfsPath } from './luaPaths';

const EXTENSION = /\.lu[ab]$/i;

function listRemote(address: string): string[] {
    // An address with a query or fragment is used as it is, since an added extension would end up
    // behind it.
    const isComplete = /[?#]/.test(address) || EXTENSION.test(address);
    return isComplete ? [address] : [address, `${address}.lua`, `${address}.lub`];
}

/** The possible files for a module, in the order in which they are tried. */
export function listModuleCandidates(name: string, templates: readonly string[], remoteBase: string): string[] {
    const trimmed = name.trim();
    if (isRemoteUrl(trimmed)) return listRemote(trimmed);
    const path = normalizeVfsPath(trimmed);
    if (!path || templates.length === 0) return [];

    const extension = EXTENSION.exec(path)?.[0].toLowerCase() ?? '';
    const file = extension ? path.slice(0, -extension.length) : path;
    // Dots separate folders in module names: 'a.b.lua' gives the file 'a.b' and the module 'a/b'.
    const module = file.replaceAll('.', '/').replace(/\/+/g, '/');
    const candidates: string[] = [];
    if (extension) {
        candidates.push(path);
        if (module !== file) candidates.push(module + extension);
        for (const template of templates) {
            // Templates of the requested type go first, so asking for '.lub' prefers compiled
            // files.
            if (template.toLowerCase().endsWith(extension)) {
                candidates.push(applyTemplate(template, file), applyTemplate(template, module));
            }
        }
    }
    for (const template of templates) {
        candidates.push(applyTemplate(template, module));
        // Keeps real dots in folder names reachable: 'v1.2/x' is tried as 'v1/2/x' and then as
        // 'v1.2/x'.
        if (file !== module && file.includes('/')) candidates.push(applyTemplate(template, file));
    }
    if (isRemoteUrl(remoteBase)) {
        const base = remoteBase.trim().replace(/\/+$/, '');
        if (extension) candidates.push(`${base}/${path}`);
        else candidates.push(`${base}/${module}.lua`, `${base}/${module}.lub`);
    }
    return dedupeArray(candidates);
}

/** The possible files for a file's name, which may contain folders, in the order in which they are tried. */
export function listFileCandidates(name: string, templates: readonly string[], remoteBase: string): string[] {
    const trimmed = name.trim();
    if (isRemoteUrl(trimmed)) return [trimmed];
    const path = normalizeVfsPath(trimmed);
    if (!path) return [];
    const files = EXTENSION.test(path) ? [path] : [path, `${path}.lua`, `${path}.lub`];
    return dedupeArray([...files, ...listModuleCandidates(path, templates, remoteBase)]);
}
