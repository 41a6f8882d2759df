// Fetches, keeps and registers the guilds' emblems: by the web service, or at older client dates by the map server.

import { after } from '../../../core/after';
import { errorText } from '../../../core/errorText';
import type { SpriteSheet } from '../../../core/images/createGifSheet';
import { ImageLoader } from '../../../core/images/ImageLoader';
import { hasFeature } from '../../../core/state/features';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';
import { handle, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { listAccountFields, postForm } from '../../../network/postForm';
import { sendRequest } from '../../../network/sendRequest';
import { guild } from '../../../player/company/guild';
import { Guild } from '../../../windows/social/Guild/Guild';
import { isGif } from '../../../windows/social/Guild/isValidEmblemFile';
import { packEmblem, unpackEmblem } from './emblemStream';

const { CZ, ZC } = PACKET;

/**
 * The largest side that is accepted. Emblems have 24 pixels a side, but a file of sixty bytes can claim thousands,
 * which would fill the memory.
 */
const MAX_SIDE_PX = 256;

/** The pause after a first failed connection, before a download is tried again. Each further failure doubles it. */
const FIRST_PAUSE_MS = 3_000;
const LONGEST_PAUSE_MS = 60_000;
/** After this many tries, which take over five minutes, only a new request starts the download again. */
const MAX_TRIES = 10;

export type EmblemCallback = (image: HTMLImageElement, sheet: SpriteSheet | undefined) => void;

interface Emblem {
    /** The picture; for an animated emblem, its first frame. */
    readonly image: HTMLImageElement;
    readonly gif?: SpriteSheet;
}

interface EmblemRecord {
    readonly GDID: number;
    version: number;
    emblem?: Emblem;
    /** Callbacks that wait for the picture from the map server. */
    readonly waiting: EmblemCallback[];
    /** The last version that a change notice has requested. */
    noticedVersion?: number;
}

/** A download from the web service, for all units and windows that wait for the emblem. */
interface EmblemDownload {
    /** The newest version that was requested. */
    version: number;
    readonly callbacks: EmblemCallback[];
    /** Called at the next failure, even if the download is repeated. */
    readonly onFailures: (() => void)[];
}

const account = spans.account.keep(() => ({ downloads: new Map<EmblemRecord, EmblemDownload>() }));

/** Emblems by server and guild, because guilds of two servers can have the same id. Kept until the page closes. */
const records = new Map<string, EmblemRecord>();

function getRecord(GDID: number): EmblemRecord {
    const key = `${GDID} ${Session.ServerName}`;
    const record = records.get(key) ?? { GDID, version: -1, waiting: [] };
    records.set(key, record);
    return record;
}

/** Whether this record still belongs to the server on which the player is. */
const isCurrent = (record: EmblemRecord) => getRecord(record.GDID) === record;
const isOwnGuild = (GDID: number) => GDID === getPlayer()?.GUID;

function handOut(record: EmblemRecord, { image, gif }: Emblem, callbacks: readonly EmblemCallback[]): void {
    if (!isCurrent(record)) return;
    for (const callback of callbacks) callback(image, gif);
    EntityManager.forEach((entity) => {
        if (entity.GUID === record.GDID && entity.emblem.emblem !== image) entity.setEntityGuildEmblem(image, gif);
    });
}

async function checkSides(address: string): Promise<void> {
    const picture = new Image();
    // `decode` would already take memory for all pixels, before the size has been checked.
    await new Promise<void>((resolve, reject) => {
        picture.onload = () => resolve();
        picture.onerror = () => reject(new Error('The picture cannot be decoded'));
        picture.src = address;
    });
    const { naturalWidth, naturalHeight } = picture;
    if (Math.max(naturalWidth, naturalHeight) > MAX_SIDE_PX) {
        throw new Error(`A picture of ${naturalWidth} x ${naturalHeight} is no emblem`);
    }
}

async function loadImage(file: Blob): Promise<HTMLImageElement> {
    const address = URL.createObjectURL(file);
    let canvas: HTMLCanvasElement | undefined;
    try {
        await checkSides(address);
        canvas = await new Promise((resolve) => {
            ImageLoader.load(address, function (isLoaded) {
                resolve(isLoaded ? this : undefined);
            });
        });
    } finally {
        URL.revokeObjectURL(address);
    }
    if (!canvas) throw new Error('The picture cannot be decoded');
    const image = Object.assign(new Image(), { src: canvas.toDataURL() });
    await image.decode();
    return image;
}

async function loadEmblem(file: Blob): Promise<Emblem | undefined> {
    if (file.type !== 'image/gif') return { image: await loadImage(file) };
    const bytes = await file.arrayBuffer();
    const gif = await new Promise<SpriteSheet | undefined>((resolve) => {
        ImageLoader.processGifToSpriteSheet(bytes, function (isLoaded) {
            resolve(isLoaded ? this : undefined);
        });
    });
    if (gif) return { image: await loadImage(file), gif };
    console.warn('Emblem gif could not be decoded');
    return undefined;
}

/** Downloads an emblem, and logs a failure: a refusal, a damaged picture or a lost connection. */
async function download(GDID: number): Promise<Emblem | 'refused' | 'lost'> {
    const answer = await postForm('/emblem/download', { GDID: String(GDID), ...listAccountFields() });
    if (answer.kind === 'answered') {
        const reading = loadEmblem(answer.body);
        return (await reading.catch((error) => console.warn('Error processing guild emblem:', error))) ?? 'refused';
    }
    if (answer.kind === 'refused') console.warn('Emblem download returned non-200 status:', answer.status);
    else if (answer.kind === 'timedOut') console.warn('Emblem download timed out');
    else console.warn('Emblem download failed: web-server unreachable');
    return answer.kind === 'refused' ? 'refused' : 'lost';
}

/** Downloads an emblem for all that wait for it. Only a lost connection is worth another try. */
async function runDownload(record: EmblemRecord, wanted: EmblemDownload): Promise<void> {
    const { signal } = spans.account;
    let pauseMs = FIRST_PAUSE_MS;
    for (let tries = 1; !record.emblem || record.version < wanted.version; tries++) {
        const { version } = wanted;
        const emblem = await download(record.GDID);
        if (signal.aborted) return;
        if (typeof emblem === 'object') {
            Object.assign(record, { version, emblem });
            continue;
        }
        for (const tell of wanted.onFailures.splice(0)) tell();
        if (emblem === 'refused' || tries === MAX_TRIES) break;
        await new Promise<void>((resolve) => after(pauseMs, resolve));
        if (signal.aborted) return;
        pauseMs = Math.min(pauseMs * 2, LONGEST_PAUSE_MS);
    }
    account.downloads.delete(record);
    if (record.emblem && record.version >= wanted.version) handOut(record, record.emblem, wanted.callbacks);
}

/** Hands an emblem of at least this version to the callback and to the guild's members on the map. */
export function requestGuildEmblem(GDID: number, version: number, callback: EmblemCallback, onFailure?: () => void) {
    const record = getRecord(GDID);
    if (isOwnGuild(GDID)) guild.id = GDID;
    if (version <= record.version && record.emblem) {
        handOut(record, record.emblem, [callback]);
    } else if (!hasFeature('webService')) {
        sendRequest(CZ.REQ_GUILD_EMBLEM_IMG, { GDID });
        record.waiting.push(callback);
    } else if (GDID && Session.AID && Session.ServerName && Session.WebToken) {
        const running = account.downloads.get(record);
        const wanted = running ?? { version, callbacks: [], onFailures: [] };
        wanted.version = Math.max(version, wanted.version);
        wanted.callbacks.push(callback);
        if (onFailure) wanted.onFailures.push(onFailure);
        if (running) return;
        account.downloads.set(record, wanted);
        void runDownload(record, wanted);
    } else {
        onFailure?.();
    }
}

function onEmblemImage({ GDID, emblemVersion, img }: PacketOf<typeof ZC.GUILD_EMBLEM_IMG>): void {
    const record = getRecord(GDID);
    const report = (error: unknown) => console.warn(`The emblem of guild ${GDID} is damaged: ${errorText(error)}`);
    let bitmap: Blob;
    try {
        // The bytes are read now, because `img` is part of the receive buffer, which the next packet overwrites.
        bitmap = new Blob([unpackEmblem(img)], { type: 'image/bmp' });
    } catch (error) {
        report(error);
        return;
    }
    const earlierVersion = record.version;
    record.version = emblemVersion;
    loadImage(bitmap).then(
        (image) => {
            if (record.version !== emblemVersion) return;
            record.emblem = { image };
            if (GDID === guild.id && isCurrent(record)) Guild.setEmblem(image);
            handOut(record, record.emblem, record.waiting.splice(0));
        },
        (error) => {
            if (record.version === emblemVersion) record.version = earlierVersion;
            report(error);
        },
    );
}

function onEmblemChange({ GDID, emblemVersion }: { readonly GDID: number; readonly emblemVersion: number }): void {
    if (!GDID || !emblemVersion) return;
    const record = getRecord(GDID);
    // The server sends the same notice for each member in sight. Only the first one requests the emblem.
    if (record.noticedVersion === emblemVersion) return;
    record.noticedVersion = emblemVersion;
    const player = getPlayer();
    if (player?.GUID === GDID) player.GEmblemVer = emblemVersion;
    const allowRetry = () => {
        if (record.noticedVersion === emblemVersion) record.noticedVersion = undefined;
    };
    requestGuildEmblem(GDID, emblemVersion, (image) => isOwnGuild(GDID) && Guild.setEmblem(image), allowRetry);
}

async function readVersion(answer: Blob): Promise<number> {
    const version = Number(JSON.parse(await answer.text()).version);
    if (!Number.isInteger(version)) throw new Error('The answer names no version');
    return version;
}

/** Registers a picture file as the emblem of the player's guild. */
export async function sendEmblem(bytes: Uint8Array<ArrayBuffer>): Promise<void> {
    if (!hasFeature('webService')) {
        sendRequest(CZ.REGISTER_GUILD_EMBLEM_IMG, { img: packEmblem(bytes) });
        return;
    }
    const GDID = getPlayer()?.GUID ?? 0;
    const ImgType = isGif(bytes) ? 'GIF' : 'BMP';
    const Img = new Blob([bytes], { type: `image/${ImgType.toLowerCase()}` });
    const answer = await postForm('/emblem/upload', { GDID: String(GDID), ...listAccountFields(), Img, ImgType });
    if (answer.kind === 'refused') console.warn('Emblem upload returned non-200 status:', answer.status);
    if (answer.kind === 'unreachable') console.warn('Emblem upload failed: web-server unreachable');
    if (answer.kind !== 'answered') return;
    const version = await readVersion(answer.body).catch(
        (error) => void console.warn('Error parsing emblem upload response:', error),
    );
    if (version === undefined || !isOwnGuild(GDID)) return;
    console.info('Emblem uploaded successfully, version:', version);
    if (hasFeature('emblemNotice')) sendRequest(CZ.REQ_ADD_NEW_EMBLEM, { GDID, version });
    requestGuildEmblem(GDID, version, (image) => isOwnGuild(GDID) && Guild.setEmblem(image));
}

export const listEmblemHooks = () => [
    handle(ZC.GUILD_EMBLEM_IMG, onEmblemImage),
    handle([ZC.CHANGE_GUILD, ZC.CHANGE_GUILD2, ZC.CHANGE_GUILD3], onEmblemChange),
];
