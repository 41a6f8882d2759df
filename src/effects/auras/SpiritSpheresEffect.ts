import { OrbitingSpheres } from './OrbitingSpheres';

/** The spirit spheres or the coins that a character holds. They stay until their number changes. */
export class SpiritSpheresEffect extends OrbitingSpheres {}
