import { Session } from '../../core/state/Session';
import { isSuperNovice } from '../../db/lookups/looks/jobFamilies';
import type { Entity } from '../Entity';
import type { ViewFilePainter } from './ViewFilePainter';

/** Directions from which the camera sees the back, so garment and cart are drawn over the body. */
const isBackSeen = (direction: number) => direction >= 3 && direction <= 5;
/** Directions in which the body covers the shield. */
const isShieldBehind = (direction: number) => direction >= 2 && direction <= 5;

function drawCart({ _job, files, hasCart, CartNum }: Entity, painter: ViewFilePainter): void {
    if (!Session.Playing || !hasCart) return;
    const cart = files.cart[isSuperNovice(Number(_job)) ? 0 : CartNum];
    painter.drawShadow(files.cart_shadow, 'cartshadow');
    if (cart) painter.draw(cart, 'cart');
}

/** Draws the headgear. One item that fills two slots is drawn once. */
function drawHeadgear({ files, accessory, accessory2, accessory3 }: Entity, painter: ViewFilePainter): void {
    if (accessory3 > 0 && accessory3 !== accessory) painter.draw(files.accessory3, 'head');
    if (accessory2 > 0 && accessory2 !== accessory && accessory2 !== accessory3) {
        painter.draw(files.accessory2, 'head');
    }
    if (accessory > 0) painter.draw(files.accessory, 'head');
}

/** Draws all files of a player or a mercenary, the farthest from the camera first. */
export function drawPersonFiles(entity: Entity, painter: ViewFilePainter): void {
    const { files } = entity;
    const { direction } = painter;
    if (isShieldBehind(direction)) painter.draw(files.shield, 'shield', true);
    if (!isBackSeen(direction)) {
        drawCart(entity, painter);
        painter.draw(files.robe, 'robe', true);
    }
    painter.draw(files.body, 'body', true);
    painter.draw(files.head, 'head');
    drawHeadgear(entity, painter);
    if (isBackSeen(direction)) {
        if (entity.robe > 0) painter.draw(files.robe, 'robe', true);
        drawCart(entity, painter);
    }
    if (entity.weapon > 0) {
        painter.draw(files.weapon, 'weapon', true);
        painter.draw(files.weapon_trail, 'weapon_trail', true);
    }
    if (entity.shield > 0 && !isShieldBehind(direction)) painter.draw(files.shield, 'shield', true);
}
