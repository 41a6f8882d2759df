import { spans } from '../../core/state/spans';
import { ItemList } from './ItemList';

/** What the storage holds that the server has opened last: the player's, or the guild's. */
export const storage = new ItemList();

spans.stay.onEnd(() => storage.clear());
