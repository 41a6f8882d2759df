// Installs what the asked command needs and runs it. Plain JavaScript, because it runs before any package is there.
import { spawnSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { findChromium } from './findChromium.mjs';
import { installOldestWebView } from './oldestWebView.mjs';

/**
 * The parent of this script's folder, so commands run there whatever the caller's working
 * directory is.
 */
const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** Runs a command and returns its exit code. */
function tryToRun(command, ...args) {
    // On Windows npm and npx are command scripts, which need a shell to start.
    const result = spawnSync(command, args, { cwd: root, stdio: 'inherit', shell: process.platform === 'win32' });
    if (result.error) console.error(`${command}: ${result.error.message}`);
    // The status is null if the command could not start or was ended by a signal; both count as
    // failure 1.
    return result.status ?? 1;
}

/**
 * Ends the whole process with the command's own exit code if it fails, so the steps after a call
 * can rely on its success.
 */
function run(...command) {
    const code = tryToRun(...command);
    if (code !== 0) process.exit(code);
}

function installPackages() {
    const installed = join(root, 'node_modules', '.package-lock.json');
    const wanted = join(root, 'package-lock.json');
    // npm writes the inner lock file when it installs. If that is missing or older than the
    // project's lock file, the packages are installed afresh.
    if (!existsSync(installed) || statSync(installed).mtimeMs < statSync(wanted).mtimeMs) {
        run('npm', 'ci', '--no-audit', '--no-fund');
    }
}

function installBrowser() {
    if (findChromium()) return;
    if (!existsSync('/usr/bin/apt-get')) {
        console.error('The tests need Chromium: install it, or name its program in CHROMIUM_PATH.');
        process.exit(1);
    }
    // Windows has no `getuid`, hence the optional call. Anyone but root goes through sudo.
    const asRoot = process.getuid?.() === 0 ? [] : ['sudo'];
    const apt = (...args) => run(...asRoot, 'apt-get', ...args);
    apt('update', '-qq');
    apt('install', '-y', '-qq', 'chromium');
}

const sampleGame = () => run('npx', 'tsx', 'tools/sample-game/buildSampleGame.ts');

function check() {
    run('npm', 'run', '--silent', 'typecheck');
    // Lint does not go through `run`, because the hint has to be printed before the process ends.
    const code = tryToRun('npm', 'run', '--silent', 'lint');
    if (code === 0) return;
    console.error('`npm run format` mends the formatting and the order of imports.');
    process.exit(code);
}

const commands = {
    start() {
        sampleGame();
        run('npx', 'vite', 'build');
        run('npx', 'tsx', 'tools/practice-server/startPracticeServer.ts', '--app');
    },
    dev() {
        sampleGame();
        run('npx', 'tsx', 'tools/develop.ts');
    },
    test(...args) {
        installBrowser();
        installOldestWebView();
        sampleGame();
        // Types and lint are checked only for a full test run; with arguments, such as a single
        // test file, they are skipped.
        if (args.length === 0) check();
        run('npx', 'vitest', 'run', ...args);
    },
    near(...files) {
        installBrowser();
        check();
        run('npx', 'tsx', 'tools/testNear.ts', ...files);
    },
    bench(...args) {
        installBrowser();
        sampleGame();
        run('npx', 'tsx', 'tools/runBenches.ts', ...args);
    },
};

const [name, ...args] = process.argv.slice(2);
// Has to come before the command, since the commands start tools such as tsx and vite from the
// installed packages.
installPackages();
commands[name](...args);
