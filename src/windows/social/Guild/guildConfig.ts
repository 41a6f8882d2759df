import { ConfigStore } from '../../../core/state/ConfigStore';
import { UIPreferences } from '../../../preferences/UIPreferences';

const DEFAULTS = {
    /** Whether online members come first: "always", "never", or "checkbox", which lets the player choose. */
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
