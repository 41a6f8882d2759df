export const FRAGMENT_SHADER = `
void main() {
    fragColor = vec4(texture(uScene, vec2(vUv.x, 1.0 - vUv.y)).rgb, 1.0);
}`;
