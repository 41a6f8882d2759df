/** How the network shows a fault to the player. The start-up hands in the window; until then the console has it. */
export const errorBox = {
    show: (text: string): void => console.error(text),
};
