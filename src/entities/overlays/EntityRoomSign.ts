import type { ReadonlyMat4 } from 'gl-matrix';
import { Client } from '../../core/files/Client';
import { INTERFACE_PATH } from '../../db/lookups/archiveNames';
import { EntityRoom } from '../../ui/boxes/EntityRoom/EntityRoom';
import type { Entity } from '../Entity';
import type { EntityId } from '../entityTypes';
import { ScreenPlace } from './ScreenPlace';
import { findScreenPoint, screenPoint } from './screenPoint';

const SignKinds = { SELL_SHOP: 0, BUY_SHOP: 1, PUBLIC_CHAT: 2, PRIVATE_CHAT: 3 } as const;

/** Interface pictures by the kind of sign. */
const ICONS = ['buyingshop', 'shop', 'chat_open', 'chat_close'];
const DEFAULT_ICON = 'chat_open';

const HEAD_HEIGHT = 120 / 35;
const HALF_WIDTH = 70;
/** The height of the sign, including the tip that points down to its owner. */
const HEIGHT = 31;

/** The sign over a player who has opened a chat room or a shop. */
export class EntityRoomSign {
    /** The kinds of signs. Their names say what a visitor can do there. */
    static readonly Type = SignKinds;

    readonly owner: Entity;
    /** Whether the sign is shown and placed in every frame. This begins when its icon has loaded. */
    display = false;
    /** The sign's own window, once it has been shown. */
    node: typeof EntityRoom | null = null;
    type: number = SignKinds.BUY_SHOP;
    id: EntityId = 0;
    title = '';
    count = 0;
    limit = 0;
    /** Number of the last request, by which an icon that loads too late is recognised. */
    private request = 0;
    private isHidden = false;
    private readonly screenPlace = new ScreenPlace();

    constructor(owner: Entity) {
        this.owner = owner;
    }

    create(text: string, id: EntityId, kind: number, isEnterable: boolean): void {
        this.type = kind;
        this.id = id;
        this.node ??= EntityRoom.clone(EntityRoom.name, true);
        const { node, owner } = this;
        node.onEnter = isEnterable ? () => owner.onRoomEnter() : null;
        node.show();
        this.setHidden(this.isHidden);

        const request = ++this.request;
        Client.loadFile<string>(`${INTERFACE_PATH}${ICONS[kind] ?? DEFAULT_ICON}.bmp`, (icon) => {
            if (request !== this.request) return;
            this.display = true;
            node.setTitle(text, icon);
        });
    }

    /** Hides or shows the sign together with its owner. */
    setHidden(isHidden: boolean): void {
        this.isHidden = isHidden;
        if (this.node?._host) this.node._host.style.display = isHidden ? 'none' : 'block';
    }

    remove(): void {
        this.request++;
        this.display = false;
        this.node?.hide();
        // The next icon may come late, and the sign would stand where it was until then.
        if (this.node?._host) this.screenPlace.reset(this.node._host);
    }

    clean(): void {
        this.remove();
        this.node = null;
    }

    render(clipMatrix: ReadonlyMat4): void {
        if (!this.node?._host) return;
        findScreenPoint(clipMatrix, HEAD_HEIGHT);
        const { x, y } = screenPoint;
        this.screenPlace.move(this.node._host, x - HALF_WIDTH, y);
        this.owner.dialog.avoid(y, y + HEIGHT);
    }
}
