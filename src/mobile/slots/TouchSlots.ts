import { Emitter } from '../../core/Emitter';
import { Session } from '../../core/state/Session';
import { safeStorage } from '../../core/state/StoredValue';
import { Hud } from '../hud/Hud';
import { createMovableControls, type MovableControls } from './createMovableControls';
import { loadTouchSlotModel } from './loadTouchSlotModel';
import { createDefaultTouchSlotModel, type TouchSlotModel, touchSlotStorageKey } from './TouchSlotModel';

const changed = new Emitter();
let storageKey: string | null = null;
let model: TouchSlotModel | undefined;
let mover: MovableControls | undefined;

/** The slots of the character that is played. */
export const TouchSlots = {
    get model(): TouchSlotModel {
        model ??= createDefaultTouchSlotModel();
        return model;
    },

    get mover(): MovableControls {
        mover ??= createMovableControls(() => TouchSlots.model, TouchSlots.save);
        return mover;
    },

    /** Tells when the model has been changed or replaced. */
    onChange: changed.on,

    /** Stores the slots and draws them again. */
    save(): void {
        if (storageKey && !safeStorage.setItem(storageKey, JSON.stringify(model))) {
            Hud.message('Storage is full. These shortcuts will last until you close the game.');
        }
        changed.emit();
    },

    /** Loads the stored slots if another character or server is played now. */
    followSession(): void {
        const key = touchSlotStorageKey(Session.ServerName, Session.GID);
        if (key === storageKey) return;
        TouchSlots.mover.cancel();
        storageKey = key;
        model = key ? loadTouchSlotModel(safeStorage, key) : createDefaultTouchSlotModel();
        changed.emit();
    },
};
