import { ThreadEventHandler } from './ThreadEventHandler';

// Tools load every module to check it, so the work starts only inside a worker.
if ('WorkerGlobalScope' in globalThis) ThreadEventHandler.start();
