/** The elements that match, also in the isolated subtrees of the windows. */
export function findInPage<Match extends Element>(selector: string, root: Document | ShadowRoot = document): Match[] {
    const matches = [...root.querySelectorAll<Match>(selector)];
    for (const { shadowRoot } of root.querySelectorAll('*')) {
        if (shadowRoot) matches.push(...findInPage<Match>(selector, shadowRoot));
    }
    return matches;
}
