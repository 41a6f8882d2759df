import { spans } from '../../core/state/spans';
import { ItemList } from './ItemList';

/** The items of the storage that was opened last: the player's own or the guild's. */
export const storage = new ItemList();

spans.stay.onEnd(() => storage.clear());
