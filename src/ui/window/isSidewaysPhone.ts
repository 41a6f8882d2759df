/** Whether the screen is that of a phone held sideways. The style sheets have the same limit. */
export const isSidewaysPhone = (): boolean => matchMedia('(orientation: landscape) and (height <= 500px)').matches;
