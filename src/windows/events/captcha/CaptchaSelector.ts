/*
 * Gathers the account ids of players, lists them in rows and, after a prompt, sends one request
 * for each id. Every change of the selection passes through `setPlayers`, which rebuilds the rows,
 * so list and selection cannot drift apart. Picking on the map is only switched here: `setPicking`
 * sets flags in the shared `Session`, and ids come in through `setPlayers` or `addPlayer`. Removal
 * empties the selection and takes the flags back.
 */
import { Session } from '../../../core/state/Session';
import { fillPlaceholders } from '../../../core/text/formatText';
import { getMessage } from '../../../db/lookups/messages';
import { JobNameTable } from '../../../db/tables/jobs/JobNameTable';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { clampTo } from '../../../ui/kit/clampTo';
import { createElement } from '../../../ui/kit/createElement';
import { UIManager } from '../../../ui/window/UIManager';
import markup from './CaptchaSelector.html?raw';
import { CaptchaWindow } from './CaptchaWindow';

const { CZ } = PACKET;
const CONFIRM_MESSAGE = 2876;
/**
 * Limits the rows, not the selection: with 12 players chosen, 9 are listed and 12 requests are
 * sent.
 */
const ROWS = 9;
const RANGE = { min: 1, max: 9 } as const;
const UNKNOWN = 'Unknown';

class CaptchaSelectorWindow extends CaptchaWindow {
    /** The account ids of the chosen players, including those that have no row. */
    private selection: readonly number[] = [];
    private range: number = RANGE.min;
    private isPicking = false;

    override render(): string {
        return markup;
    }

    override init(): void {
        this.onClick('.activate', () => this.setPicking(!this.isPicking));
        this.onClick('.dismiss', () => this.hideCharacter());
        this.onClick('.ok', () => {
            if (this.selection.length === 0) return;
            const question = fillPlaceholders(getMessage(CONFIRM_MESSAGE), this.selection.length);
            UIManager.showPromptBox(question, 'ok', 'cancel', () => this.sendCaptchaToPlayers());
        });
    }

    override onRemove(): void {
        // `Session` outlives the window, so its picking flags must be cleared here as well, or
        // they would stay set after removal.
        this.setPlayers([]);
        this.setPicking(false);
        this.range = Session.captchaGetIdOnFloorRange = RANGE.min;
        this.query<HTMLInputElement>('.range').value = String(RANGE.min);
    }

    setPlayers(AIDs: readonly number[]): void {
        this.cleanUIList();
        // The player's own id is left out. Without a player the comparison is with undefined, so
        // every id stays.
        this.selection = AIDs.filter((AID) => AID !== getPlayer()?.GID);
        this.query('.rows').append(...this.selection.slice(0, ROWS).map((AID) => this.createRow(AID)));
    }

    addPlayer(AID: number): void {
        // An id that is already chosen is ignored, so nobody gets two requests through this path.
        if (!this.selection.includes(AID)) this.setPlayers([...this.selection, AID]);
    }

    requestPlayersIds(x: number, y: number): void {
        this.requestPlayersIdsInRange(x, y, this.range);
    }

    requestPlayersIdsInRange(xPos: number, yPos: number, RadiusRange: number): void {
        sendRequest(CZ.REQ_PLAYER_AID_IN_RANGE, { xPos, yPos, RadiusRange });
    }

    sendCaptchaToPlayer(AID: number): void {
        sendRequest(CZ.REQ_APPLY_MACRO_DETECTOR, { AID });
    }

    sendCaptchaToPlayers(): void {
        for (const AID of this.selection) this.sendCaptchaToPlayer(AID);
        // `setPlayers` puts a new array in place, and runs only after the loop has gone through
        // the old one.
        this.setPlayers([]);
    }

    cleanUIList(): void {
        this.hideCharacter();
        this.query('.rows').replaceChildren();
    }

    /** Starts or stops choosing on the map, where a press chooses one player, or everybody around a cell. */
    private setPicking(isOn: boolean): void {
        const isByRange = this.query<HTMLInputElement>('[value="range"]').checked;
        this.isPicking = isOn;
        this.query('.activate').ariaPressed = String(isOn);
        // At most one of the two flags is true, and both are false when picking stops.
        Session.captchaGetIdOnEntityClick = isOn && !isByRange;
        Session.captchaGetIdOnFloorClick = isOn && isByRange;
        if (!isOn) return;
        // Text that is no number gives NaN, and "0" gives 0. Both fall back to 1 before the clamp,
        // so "" becomes 1 and "12" becomes 9.
        this.range = clampTo(Number.parseInt(this.query<HTMLInputElement>('.range').value, 10) || RANGE.min, RANGE);
        if (isByRange) Session.captchaGetIdOnFloorRange = this.range;
    }

    private createRow(AID: number): HTMLElement {
        const player = EntityManager.get(AID);
        // An id without a known entity and an entity with an empty name both read as unknown,
        // hence `||` and not `??`.
        const name = player?.display.name || UNKNOWN;
        const row = createElement('div', 'player');
        const remove = row.appendChild(createElement('button', 'remove ui-btn', '×'));
        // The filter reads the selection at the time of the click, not at the row's creation. The
        // rebuild then moves a tenth player, who had no row, into the ninth one.
        remove.addEventListener('click', () => this.setPlayers(this.selection.filter((other) => other !== AID)));
        row.appendChild(createElement('a', '', name)).addEventListener('click', () => {
            this.query('.character .name').textContent = name;
            this.query('.character .job').textContent = (player && JobNameTable[Number(player.job)]) ?? UNKNOWN;
            // Sets the details at the height of the clicked row.
            this.query('.character').style.top = `${row.offsetTop}px`;
            this.query('.character').hidden = false;
        });
        return row;
    }

    private hideCharacter(): void {
        this.query('.character').hidden = true;
    }
}

/** The window in which a game master chooses the players who are to answer a captcha. */
export const CaptchaSelector = UIManager.addComponent(new CaptchaSelectorWindow('CaptchaSelector'));
