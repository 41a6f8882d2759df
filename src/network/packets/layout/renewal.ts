import { ConfigStore } from '../../../core/state/ConfigStore';

/** The game-rules mode, read once: a server chosen later doesn't change the packet layouts. */
export const RENEWAL = Boolean(ConfigStore.get('renewal', false));
