import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import { createWinStatsWindow } from './createWinStatsWindow';

const WinStatsV0 = createWinStatsWindow({ name: 'WinStats', background: 'basic_interface/statwin0_bg.bmp' });
const WinStatsV1 = createWinStatsWindow({ name: 'WinStatsV1', background: 'basic_interface/statwin_bg.bmp' });
const WinStatsV2 = createWinStatsWindow({
    name: 'WinStatsV2',
    background: 'statuswnd/w_statwin_bg.bmp',
    hasNotes: true,
});

/** The window with the character's stats, the values that depend on them, and the buttons that raise them. */
export const WinStats = UIVersionSelector.getUIController('WinStats', {
    default: WinStatsV0,
    common: { 20_090_617: WinStatsV1, 20_200_520: WinStatsV2 },
});
