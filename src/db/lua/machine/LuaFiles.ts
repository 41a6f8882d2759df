import { errorText } from '../../../core/errorText';
import type { LuaFileSystem } from './LuaLibrary';
import { isLuaChunk, rewriteLuaChunk } from './rewriteLuaChunk';

function readChunk(path: string, bytes: Uint8Array): Uint8Array {
    try {
        return rewriteLuaChunk(bytes);
    } catch (error) {
        throw new Error(`${path}: ${errorText(error)}`);
    }
}

/** The files that an interpreter can read. They exist only in its memory. */
export class LuaFiles {
    private readonly system: LuaFileSystem;

    constructor(system: LuaFileSystem) {
        this.system = system;
        // Closes the standard input, which would open a box and ask the player for text.
        system.close(system.streams[0]);
        system.open('/dev/null', 'r');
    }

    /**
     * Writes a file, and creates its folders. Returns the written bytes, because compiled files are changed to the
     * interpreter's form.
     */
    write(path: string, bytes: Uint8Array): Uint8Array {
        const content = isLuaChunk(bytes) ? readChunk(path, bytes) : bytes;
        for (let end = path.indexOf('/', 1); end > 0; end = path.indexOf('/', end + 1)) {
            const folder = path.slice(0, end);
            if (!this.exists(folder)) this.system.mkdir(folder);
        }
        this.system.writeFile(path, content);
        return content;
    }

    read(path: string): Uint8Array<ArrayBuffer> {
        return this.system.readFile(path);
    }

    remove(path: string): void {
        this.system.unlink(path);
    }

    isFile(path: string): boolean {
        return this.exists(path) && this.system.isFile(this.system.stat(path).mode);
    }

    private exists(path: string): boolean {
        try {
            this.system.stat(path);
            return true;
        } catch {
            return false;
        }
    }
}
