import { Session } from '../../core/state/Session';
import { storedValue } from '../../core/state/StoredValue';
import { isIndoor } from '../../db/lookups/maps';
import { Camera } from '../../renderer/camera/Camera';
import { createButton } from '../../ui/kit/createElement';
import { Hud } from '../hud/Hud';

/** A camera view. `pitch`, `yaw` and `indoorYaw` are in degrees. */
interface CameraView {
    readonly name: string;
    readonly zoom: number;
    readonly pitch: number;
    readonly yaw: number;
    readonly indoorYaw: number;
}

/** The views to choose from. The first one is the default. */
const CameraPresets: readonly CameraView[] = [
    { name: 'Mobile view', zoom: 175, pitch: 240, yaw: 0, indoorYaw: -40 },
    { name: '2.5D', zoom: 125, pitch: 225, yaw: 0, indoorYaw: -40 },
    { name: '3D view', zoom: 140, pitch: 210, yaw: 30, indoorYaw: -55 },
    { name: 'Close', zoom: 100, pitch: 225, yaw: 0, indoorYaw: -40 },
    { name: 'Far', zoom: 170, pitch: 230, yaw: 0, indoorYaw: -40 },
    { name: 'Angled', zoom: 125, pitch: 247, yaw: 45, indoorYaw: -60 },
];

const chosenView = storedValue(
    'hvl-mobile-camera-preset',
    (text) => CameraPresets.find(({ name }) => name === text) ?? CameraPresets[0],
    ({ name }) => name,
);

/** The map and the character for which the chosen view was last applied. */
let lastVisit = '';

const limit = (value: number, lowest: number, highest: number) => Math.min(Math.max(value, lowest), highest);

/** Moves the camera smoothly to a view, as far as the map allows. */
function applyCameraView({ zoom, pitch, yaw, indoorYaw }: CameraView): void {
    const isInside = isIndoor(Camera.currentMap) === true;
    const range = Math.abs(Camera.altitudeRange);
    const nearest = Math.max(range * Camera.MIN_ZOOM, Camera.CLOSEST_TOUCH_ZOOM);
    Camera.zoomFinal = limit(zoom, nearest, range * (isInside ? Camera.MAX_ZOOM_INDOOR : Camera.MAX_ZOOM));
    Camera.angleFinal[0] = isInside
        ? limit(pitch, Camera.MIN_ALTITUDE_INDOOR, Camera.MAX_ALTITUDE_INDOOR)
        : limit(pitch, Camera.MIN_V_ANGLE, Camera.MAX_V_ANGLE);
    Camera.angleFinal[1] = isInside ? indoorYaw : yaw;
}

/** Applies the chosen view once for each new map or character, so that the player can zoom freely afterwards. */
export function followCameraView(): void {
    const visit = `${Camera.currentMap}:${Session.GID}`;
    if (!Session.Playing || !Camera.currentMap || visit === lastVisit) return;
    lastVisit = visit;
    applyCameraView(chosenView.get());
}

export function openCameraViews(): void {
    const choose = (view: CameraView) => {
        if (Hud.blocked()) return;
        chosenView.set(view);
        applyCameraView(view);
        Hud.closeDialog();
    };
    const panel = Hud.openDialog('Camera view', 'Choose how you want to see the map.');
    panel.append(...CameraPresets.map((view) => createButton(view.name, () => choose(view))));
}
