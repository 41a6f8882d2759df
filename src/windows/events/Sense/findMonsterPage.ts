import { ConfigStore } from '../../../core/state/ConfigStore';

const DEFAULT_PATH = '/mob_db.php';

/** The address of a monster's page in the operator's database; undefined when no valid web address is set. */
export function findMonsterPage(monsterId: number): string | undefined {
    const setting = ConfigStore.get<string>('monsterDatabaseUrl', '');
    if (!setting) return undefined;
    try {
        const page = new URL(setting);
        if (!/^https?:$/.test(page.protocol)) throw new TypeError(page.protocol);
        if (page.pathname === '/') page.pathname = DEFAULT_PATH;
        page.searchParams.set('small', '1');
        page.searchParams.set('mob_id', String(monsterId));
        return page.href;
    } catch {
        console.warn('[Sense] The setting monsterDatabaseUrl is no http or https address.');
        return undefined;
    }
}
