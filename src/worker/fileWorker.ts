import { ThreadEventHandler } from './ThreadEventHandler';

// Only as a worker: tools load every module to see that it loads.
if ('WorkerGlobalScope' in globalThis) ThreadEventHandler.start();
