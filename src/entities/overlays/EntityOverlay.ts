let layer: HTMLElement | undefined;

function createLayer(): HTMLElement {
    const element = document.createElement('div');
    element.className = 'entity-overlay';
    Object.assign(element.style, {
        position: 'fixed',
        top: '0',
        left: '0',
        width: '100%',
        height: '100%',
        overflow: 'hidden',
        contain: 'strict',
        pointerEvents: 'none',
        zIndex: '2',
    });
    return element;
}

/** The layer over the scene for the canvases that hover over entities. */
export const EntityOverlay = {
    getLayer(): HTMLElement {
        layer ??= createLayer();
        if (!layer.parentNode) document.body.append(layer);
        return layer;
    },

    append(canvas: HTMLCanvasElement): void {
        const parent = EntityOverlay.getLayer();
        if (canvas.parentNode !== parent) parent.append(canvas);
    },
};
