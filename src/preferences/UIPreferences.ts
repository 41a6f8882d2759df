import { PreferenceStore } from '../core/state/PreferenceStore';

export const UIPreferences = PreferenceStore.get(
    'UI',
    {
        /** Dragged windows snap to other windows. */
        windowmagnet: true,
        guildMemberListSorted: true,
        /** Log-in and log-out notices of friends and guild members go to the chat. */
        li: true,
    },
    1,
);
