export const FRAGMENT_SHADER = `
void main() {
    fragColor = vec4(texture(uScene, vUv).rgb, 1.0);
}`;
