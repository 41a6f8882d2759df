import { execFileSync } from 'node:child_process';
import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const OWN_FOLDER = join(tmpdir(), 'story-app-');
const BUILDER = fileURLToPath(new URL('buildStoryApp.ts', import.meta.url));

/**
 * Builds the app for this run alone and names its folder in STORY_APP; gives the function that removes it.
 * A folder that STORY_APP names beforehand is kept, and only built while it holds no app. So a run that also plays in
 * the oldest web view, and sets up twice, builds once.
 */
export function setup(): () => void {
    const kept = process.env.STORY_APP;
    const folder = kept ?? mkdtempSync(OWN_FOLDER);
    const tearDown = () => {
        if (!kept) rmSync(folder, { recursive: true, force: true });
    };
    try {
        if (!existsSync(join(folder, 'config.js'))) {
            const env = { ...process.env, NODE_ENV: 'production' };
            execFileSync(process.execPath, ['--import', 'tsx', BUILDER, folder], { stdio: 'inherit', env });
        } else if (!folder.startsWith(OWN_FOLDER))
            console.log(`The stories play the build in ${folder}. Remove it to have today's sources built.`);
    } catch (error) {
        tearDown();
        throw error;
    }
    process.env.STORY_APP = folder;
    return tearDown;
}
