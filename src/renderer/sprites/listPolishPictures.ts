/**
 * The addresses of the polished pictures that ship with the app. A key is "./Artwork/", the group, "-", the frame's
 * number and ".png".
 */
export function listPolishPictures(): Readonly<Record<string, string>> {
    return import.meta.glob<string>('./Artwork/*.png', { eager: true, query: '?url', import: 'default' });
}
