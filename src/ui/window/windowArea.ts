/** The part of the page in which windows stand. */
export const windowArea = {
    /** A bar at the lower edge of the page that windows leave free, such as that of a recording. */
    bar: undefined as HTMLElement | undefined,

    get height(): number {
        return windowArea.bar?.getBoundingClientRect().top ?? window.innerHeight;
    },
};
