/** The text of anything that was thrown, for a message or the log. */
export const errorText = (error: unknown): string => (error instanceof Error ? error.message : String(error));
