/**
 * Builds the text of chat commands but sends nothing itself; the game menu, for instance, passes
 * such a text to `Hud.command`. Commands without arguments are plain strings, and the others are
 * functions that join their arguments with single spaces, exactly as given. Switches are written
 * as the words "on" and "off".
 */
const onOrOff = (isOn: boolean) => (isOn ? 'on' : 'off');

/** Every chat command by which the phone asks the server for something. `readServiceReply` reads the answers. */
export const ServiceCommands = {
    hudReady: (buildWord: string) => `@hvlhud ready ${buildWord}`,
    rewards: '@hvlrewards',
    dailyClaim: '@dailyclaim',
    redeem: (code: string) => `@redeem ${code}`,
    stamina: (isOn: boolean) => `@stamina ${onOrOff(isOn)}`,
    staminaStatus: '@cardstamina',
    autoSupport: '@ab',
    partySearch: '@partysearch',
    vipBenefits: '@vip',
    passState: '@hvl_bp state',
    passClaim: '@hvl_bp claim',
    vipStatus: (revision: number) => `@hvlmobileshop vip ${revision}`,
    shopStatus: (revision: number) => `@hvlmobileshop status ${revision}`,
    withdraw: (amount: number, nonce: number) => `@hvlmobileshop withdraw ${amount} ${nonce}`,
    refresh: '@refresh',
    /** The job 0 stands for all monsters. */
    combatStart: (job: number, radius: number, mode: 'semi' | 'auto') => `@hvlcombat start ${job} ${radius} ${mode}`,
    combatStop: '@hvlcombat stop',
    combatSkills: '@hvlcombat skills',
    combatSkill: (group: number, id: number, isOn: boolean) => `@hvlcombat skill ${group} ${id} ${onOrOff(isOn)}`,
    autoPots: '@autopots',
    voiceApprove: (code: string) => `@voice approve ${code}`,
} as const;
