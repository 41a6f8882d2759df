/** File numbers of the hair styles that the servers send, by sex for human heads and by sex plus 2 for Doram heads. */
export const HairStyleRemapTable: readonly (readonly number[])[] = [
    [2, 2, 4, 7, 1, 5, 3, 6, 12, 10, 9, 11, 8], // human, sex 0 (female)
    [2, 2, 1, 7, 5, 4, 3, 6, 8, 9, 10, 12, 11], // human, sex 1 (male)
    [0, 1, 2, 3, 4, 5, 6], // Doram, sex 0 (female)
    [0, 1, 2, 3, 4, 5, 6], // Doram, sex 1 (male)
];
