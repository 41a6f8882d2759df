/** The addresses of the polished pictures that ship with the app, by "./Artwork/", family, "-", frame and ".png". */
export function listPolishPictures(): Readonly<Record<string, string>> {
    return import.meta.glob<string>('./Artwork/*.png', { eager: true, query: '?url', import: 'default' });
}
