import { ConfigStore } from '../../../core/state/ConfigStore';
import { UIPreferences } from '../../../preferences/UIPreferences';

const DEFAULTS = {
    /** Online members first: "always", "never", or as the player has chosen; "checkbox" offers that choice. */
    memberListSort: 'always',
    showLastLogin: false,
    showTendency: false,
    showTaxPoint: false,
};

export const readGuildConfig = (): typeof DEFAULTS => ({ ...DEFAULTS, ...ConfigStore.get<object>('guild') });

export function isMemberListSorted(): boolean {
    const { memberListSort } = readGuildConfig();
    return memberListSort === 'always' || (memberListSort !== 'never' && UIPreferences.guildMemberListSorted);
}
