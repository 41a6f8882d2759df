import { UIManager } from '../../../ui/window/UIManager';
import { PageIcon } from '../PageIcon';
import { Roulette } from './Roulette';

const STYLES = `:host { top: 74px; right: 145px; }
    ui-button { display: block; width: 43px; height: 43px; background: center / contain no-repeat; }`;

/** The button of the prize wheel, which opens with the server's answer. */
export const RouletteIcon = UIManager.addComponent(
    new PageIcon('RouletteIcon', {
        className: 'rouletteIcon',
        label: 'Roulette',
        picture: 'roullette/RoulletteIcon',
        styles: STYLES,
        onClick: () => Roulette.frame.toggle(),
    }),
);
