import { LoadedTables } from '../../state/LoadedTables';
import { loadLuaTable } from '../luaLoads';
import { userText } from '../machine/luaText';

const globals = {
    add_cashshop_banner(image: unknown, link: unknown): number {
        LoadedTables.CashShopBannerList.push({ bmp: userText(image), url: userText(link) });
        return 1;
    },
    set_cashshop_banner: undefined,
};

/** Loads the cash shop's banners. Returns whether the file exists, even if it has errors. */
export async function loadCashShopBanner(path: string): Promise<boolean> {
    const pass = 'if set_cashshop_banner then set_cashshop_banner() end';
    return (await loadLuaTable({ name: 'loadCashShopBanner', path, globals, pass })) !== 'missing';
}
