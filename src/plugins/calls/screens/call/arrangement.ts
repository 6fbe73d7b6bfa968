import {aroundText} from '@/constants/view';

/** The diameter of a participant's picture, and the width of the name beneath it. */
export type CardSize = {avatar: number; name: number};

/** For a few people on a phone. It leaves room for a whole name with the "(you)" behind it. */
export const ROOMY: CardSize = {avatar: 96, name: 160};
export const LARGE: CardSize = {avatar: 96, name: 110};
export const SMALL: CardSize = {avatar: 72, name: 92};
/** Names have at least 160 points, so that most of them fit. */
const ON_A_DESK: CardSize[] = [240, 192, 144, 96].map((avatar) => ({avatar, name: Math.max(1.25 * avatar, 160)}));

type Area = {width: number; height: number};
type Wish = {
  /** One row that scrolls sideways, beside a shared screen. */
  isStrip: boolean;
  /** Whether something else, such as captions, needs room, too. */
  isCrowded: boolean;
  /** Whether the call is shown in a wide window with a mouse. */
  isDesk: boolean;
};

const NAME_AND_BADGE = aroundText(36);

export function cellOf({avatar, name}: CardSize): Area {
  const halo = Math.max(24, avatar / 4);
  return {width: name + 20, height: avatar + halo + NAME_AND_BADGE};
}

/** Finds the largest cards of which all can be seen at once. They are centred unless one has to scroll. */
export function arrange(area: Area, count: number, wish: Wish): {size: CardSize; isCentred: boolean} {
  const {isStrip, isCrowded, isDesk} = wish;
  const fits = (size: CardSize) => {
    const {width, height} = cellOf(size);
    const perRow = Math.max(1, Math.floor(area.width / width));
    return isStrip ? count * width <= area.width : Math.ceil(count / perRow) * height <= area.height;
  };
  const larger = isDesk ? ON_A_DESK : isCrowded ? [] : [ROOMY, LARGE];
  const size = (isStrip ? [] : larger).find(fits) ?? SMALL;
  return {size, isCentred: fits(size)};
}
