import { createElement } from '../../ui/kit/createElement';
import skin from './skin.css?raw';

const SKIN_ID = 'hvl-skin-colors';

function addOnce(scope: Document | ShadowRoot, id: string, text: string): boolean {
    if (scope.getElementById(id)) return false;
    (scope instanceof Document ? scope.head : scope).append(createElement('style', { id, text }));
    return true;
}

/** Gives the page the colours of skin.css, once. */
export const addSkin = () => addOnce(document, SKIN_ID, skin);

/** Adds a style sheet to the page or to a window, once; false when it was there. It may use the colours of skin.css. */
export function installSheet(scope: Document | ShadowRoot, id: string, text: string): boolean {
    addSkin();
    return addOnce(scope, id, text);
}
