import { spans } from '../../../core/state/spans';
import { toCssColor } from '../../../core/text/toCssColor';
import { getPlayer } from '../../../entities/getPlayer';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { NetworkManager } from '../../../network/NetworkManager';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { pet } from '../../../player/company/companions';
import { BGM } from '../../../renderer/audio/BGM';
import { Sound } from '../../../renderer/audio/Sound';
import { InputBox } from '../../../ui/boxes/InputBox/InputBox';
import { askNumber, askText } from '../../../ui/kit/prompts';
import { PetInformations } from '../../../windows/companions/PetInformations/PetInformations';
import { PCGoldTimer } from '../../../windows/events/PCGoldTimer/PCGoldTimer';
import { MiniMap } from '../../../windows/navigation/MiniMap/MiniMap';
import { CutIn } from '../../../windows/npcs/CutIn';
import { NpcBox } from '../../../windows/npcs/NpcBox';
import { MENU_CANCELLED, NpcMenu } from '../../../windows/npcs/NpcMenu';
import { showDealBox } from '../../../windows/npcs/showDealBox';

const { CZ, ZC } = PACKET;

const COMPASS = { BRIEF: 0, LASTING: 1, REMOVE: 2 };
const BRIEF_MARK_MS = 15_000;
const SOUND = { PLAY: 0, REPEAT: 1, STOP: 2 };
const CREATION_ERRORS: Readonly<Record<number, string>> = {
    1: '[Dynamic NPC] Unknown error',
    2: '[Dynamic NPC] Unknown NPC',
    3: '[Dynamic NPC] Duplicate NPC',
    4: '[Dynamic NPC] Out of time',
};

type Npc = PacketOf<typeof ZC.WAIT_DIALOG>;
type NpcText = PacketOf<typeof ZC.SAY_DIALOG>;

/** A packet of a conversation. The two packets that show a picture have the same kind, "SHOW_IMAGE". */
export type DialogPacket =
    | ({ readonly kind: 'SAY_DIALOG' | 'MENU_LIST' } & NpcText)
    | ({ readonly kind: 'WAIT_DIALOG' | 'CLOSE_DIALOG' | 'CLOSE_SCRIPT' } & Npc)
    | ({ readonly kind: 'SHOW_IMAGE' } & PacketOf<typeof ZC.SHOW_IMAGE>);

export type DialogAnswer =
    | { readonly kind: 'REQ_NEXT_SCRIPT' | 'CLOSE_DIALOG'; readonly NAID: number }
    | { readonly kind: 'CHOOSE_MENU'; readonly NAID: number; readonly num: number }
    | { readonly kind: 'INPUT_EDITDLG'; readonly NAID: number; readonly value: number }
    | { readonly kind: 'INPUT_EDITDLGSTR'; readonly NAID: number; readonly msg: string };

/** A module that follows conversations and can replace their windows. */
export interface DialogInterceptor {
    /** Called with each packet before its handler. Returns true to keep it from the handler. */
    take(packet: DialogPacket): boolean;
    /** Called after each answer was sent. */
    sent(answer: DialogAnswer): void;
}

const dialog = spans.map.keep(() => ({
    /** Whether the dialog on the screen is the pet's battle summary. */
    isBattleSummary: false,
    /** The NPC that waits for the player to type an answer. */
    questioner: 0,
}));

function answer(given: DialogAnswer): void {
    const { NAID } = given;
    dialog.questioner = 0;
    if (given.kind === 'CHOOSE_MENU') sendRequest(CZ.CHOOSE_MENU, { NAID, num: given.num });
    else if (given.kind === 'INPUT_EDITDLG') sendRequest(CZ.INPUT_EDITDLG, { NAID, value: given.value });
    else if (given.kind === 'INPUT_EDITDLGSTR') sendRequest(CZ.INPUT_EDITDLGSTR, { NAID, msg: given.msg });
    else sendRequest(CZ[given.kind], { NAID });
    NpcHandlers.interceptor?.sent(given);
}

const isTaken = (packet: DialogPacket): boolean => NpcHandlers.interceptor?.take(packet) ?? false;

function onSay({ NAID, msg }: NpcText): void {
    if (isTaken({ kind: 'SAY_DIALOG', NAID, msg })) return;
    if (NAID !== 0) dialog.isBattleSummary = false;
    else if (msg === `[ ${pet.record.name} - Battle Details ]`) dialog.isBattleSummary = true;
    NpcBox.show();
    NpcBox.setText(msg, NAID);
}

function onWait({ NAID }: Npc): void {
    if (isTaken({ kind: 'WAIT_DIALOG', NAID })) return;
    NpcBox.show();
    NpcBox.addNext(NAID);
}

function onClose({ NAID }: Npc): void {
    if (isTaken({ kind: 'CLOSE_DIALOG', NAID })) return;
    const isSummary = dialog.isBattleSummary && NAID === 0;
    dialog.isBattleSummary = false;
    if (!NpcBox.isShown) return;
    NpcBox.addClose(NAID);
    if (isSummary) PetInformations.arrangeBeside(NpcBox.query('#NpcBox').getBoundingClientRect());
}

function onMenu({ NAID, msg }: NpcText): void {
    if (isTaken({ kind: 'MENU_LIST', NAID, msg })) return;
    NpcMenu.show();
    NpcMenu.setTitle('');
    NpcMenu.setMenu(msg, NAID);
    NpcMenu.onSelectMenu = (ownerID, num) => {
        NpcMenu.hide();
        if (num === MENU_CANCELLED) NpcBox.hide();
        answer({ kind: 'CHOOSE_MENU', NAID: ownerID, num });
    };
}

function onNumberWanted({ NAID }: Npc): void {
    askNumber(undefined, (value) => answer({ kind: 'INPUT_EDITDLG', NAID, value }), { isPersistent: true });
    dialog.questioner = NAID;
}

function onTextWanted({ NAID }: Npc): void {
    askText('text', (msg) => answer({ kind: 'INPUT_EDITDLGSTR', NAID, msg }), { isPersistent: true });
    dialog.questioner = NAID;
}

function onImage({ imageName, type }: PacketOf<typeof ZC.SHOW_IMAGE>): void {
    if (!isTaken({ kind: 'SHOW_IMAGE', imageName, type })) CutIn.show(imageName, type);
}

function onScriptEnd({ NAID }: Npc): void {
    // The input box closes in any case, even if another module shows the rest of the conversation.
    if (dialog.questioner === NAID) InputBox.hide();
    if (isTaken({ kind: 'CLOSE_SCRIPT', NAID })) return;
    // A picture can be shown without a dialog, and then it has no owner.
    if (NpcBox.ownerID !== NAID && NpcBox.ownerID !== 0) return;
    NpcBox.hide();
    NpcMenu.hide();
    CutIn.remove();
}

function onCompass({ type, id, xPos, yPos, color }: PacketOf<typeof ZC.COMPASS>): void {
    if (type === COMPASS.BRIEF) MiniMap.addNpcMark(id, xPos, yPos, color, BRIEF_MARK_MS);
    else if (type === COMPASS.LASTING) MiniMap.addNpcMark(id, xPos, yPos, color, Number.POSITIVE_INFINITY);
    else if (type === COMPASS.REMOVE) MiniMap.removeNpcMark(id);
}

function onProgress({ color, time }: PacketOf<typeof ZC.PROGRESS>): void {
    const cast = getPlayer()?.cast;
    if (!cast) return;
    cast.set(time * 1000, color === 0 ? undefined : toCssColor(color));
    // `cast.set` removes the callback, so the new one is set after it.
    cast.onComplete = () => sendRequest(CZ.PROGRESS);
}

function onSound({ act, fileName }: PacketOf<typeof ZC.SOUND>): void {
    if (act === SOUND.PLAY || act === SOUND.REPEAT) Sound.play(fileName);
    else if (act === SOUND.STOP) Sound.stop(fileName);
}

function onCreationResult({ result }: PacketOf<typeof ZC.DYNAMICNPC_CREATE_RESULT>): void {
    PCGoldTimer.settleCall();
    if (result in CREATION_ERRORS) chatLog.add(CREATION_ERRORS[result], ChatType.ERROR, ChatFilter.PUBLIC_LOG);
}

/** Conversations with NPCs, and what their scripts show and play beside them. */
export const NpcHandlers = {
    /**
     * The module that replaces the windows. The phone's HUD sets it; without it, the windows show all conversations.
     */
    interceptor: undefined as DialogInterceptor | undefined,
    /** Sends an answer, whether the player or a module has given it. */
    answer,

    init(): void {
        NpcBox.onNextPressed = (NAID) => answer({ kind: 'REQ_NEXT_SCRIPT', NAID });
        NpcBox.onClosePressed = (NAID) => {
            answer({ kind: 'CLOSE_DIALOG', NAID });
            NpcBox.hide();
        };
        hookPackets([
            handle(ZC.SAY_DIALOG, onSay),
            handle(ZC.WAIT_DIALOG, onWait),
            handle(ZC.CLOSE_DIALOG, onClose),
            handle(ZC.OPEN_EDITDLG, onNumberWanted),
            handle(ZC.OPEN_EDITDLGSTR, onTextWanted),
            handle(ZC.MENU_LIST, onMenu),
            handle(ZC.SELECT_DEALTYPE, ({ NAID }) =>
                showDealBox((type) => sendRequest(CZ.ACK_SELECT_DEALTYPE, { NAID, type })),
            ),
            handle([ZC.SHOW_IMAGE, ZC.SHOW_IMAGE2], onImage),
            handle(ZC.COMPASS, onCompass),
            handle(ZC.PROGRESS, onProgress),
            handle(ZC.PROGRESS_CANCEL, () => getPlayer()?.cast.clean()),
            handle(ZC.SOUND, onSound),
            handle(ZC.PLAY_NPC_BGM, ({ Bgm }) => BGM.play(/\.mp3$/i.test(Bgm) ? Bgm : `${Bgm}.mp3`)),
            handle(ZC.CLOSE_SCRIPT, onScriptEnd),
            handle(ZC.DYNAMICNPC_CREATE_RESULT, onCreationResult),
        ]);
        // The end of the script may have come while the connection was lost. The windows close with the warp that
        // follows.
        NetworkManager.onResumed(() => CutIn.remove());
    },
};
