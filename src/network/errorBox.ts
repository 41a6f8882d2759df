/** Shows network errors to the player. The launcher fills in the window; before that, errors go to the console. */
export const errorBox = {
    show: (text: string): void => console.error(text),
};
