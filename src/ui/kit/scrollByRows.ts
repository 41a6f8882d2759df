const ROW_PX = 32;

/** Makes the wheel move a list one row at a time, from the row boundary at or above where it stands. */
export function scrollByRows(list: HTMLElement, rowPx = ROW_PX): void {
    const onWheel = (event: WheelEvent) => {
        event.preventDefault();
        event.stopPropagation();
        if (event.deltaY === 0) return;
        // On a dense screen a position comes back a fraction short of what was set.
        const row = Math.floor(Math.round(list.scrollTop) / rowPx);
        list.scrollTop = (row + Math.sign(event.deltaY)) * rowPx;
    };
    list.addEventListener('wheel', onWheel, { passive: false });
}
