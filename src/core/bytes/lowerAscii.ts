/**
 * Puts a game file's name in lower case. Letters beyond ASCII stay as they are: they stand for the bytes of Korean words,
 * and in another case they would name another word.
 */
export const lowerAscii = (name: string): string => name.replace(/[A-Z]+/g, (letters) => letters.toLowerCase());
