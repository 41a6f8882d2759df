import type { Messages } from './writeMessages';

/** Talks with NPCs, emotions, macros, the world map and a pet's evolution. */
export const npcMessages: Messages = {
    92: 'Would you like to buy or to sell?',
    213: 'Where shall the portal lead?',
    542: 'Emotions',
    574: 'Macros',
    1297: 'Back',
    1298: 'Next',
    2209: 'Show Monsters',
    2567: 'Pet Evolution',
    2569: 'To evolve, your pet needs:',
    2570: 'Shall it evolve now?',
    2571: 'The evolution has failed.',
    2572: 'No pet is with you.',
    2573: 'The egg of your pet is missing.',
    2574: 'You lack some of the materials.',
    2575: 'Your pet cannot evolve with these materials.',
    2576: 'Your pet does not trust you enough yet.',
};
