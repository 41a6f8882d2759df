import { PreferenceStore } from '../core/state/PreferenceStore';

export const UIPreferences = PreferenceStore.get(
    'UI',
    {
        /** Whether dragged windows snap to other windows. */
        windowmagnet: true,
        guildMemberListSorted: true,
        /** Whether the chat reports when friends and guild members log in or out. */
        li: true,
    },
    1,
);
