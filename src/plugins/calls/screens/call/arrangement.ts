/** What a participant's card is made of. */
export type CardSize = {avatar: number; name: number};

export const LARGE: CardSize = {avatar: 96, name: 110};
export const SMALL: CardSize = {avatar: 72, name: 92};
/** They leave room for whole names. */
const ON_A_DESK: CardSize[] = [240, 192, 144, 96].map((avatar) => ({avatar, name: Math.max(1.25 * avatar, 160)}));

type Area = {width: number; height: number};
type Wish = {
  /** One row that scrolls sideways, beside a shared screen. */
  isStrip: boolean;
  /** Something else needs the room, too. */
  isCrowded: boolean;
  /** A wide window with a mouse. */
  isDesk: boolean;
};

const NAME_AND_BADGE = 36;

export function cellOf({avatar, name}: CardSize): Area {
  const halo = Math.max(24, avatar / 4);
  return {width: name + 20, height: avatar + halo + NAME_AND_BADGE};
}

/** The cards stand as large as all of them can be seen at once, and in the middle while nothing scrolls. */
export function arrange(area: Area, count: number, wish: Wish): {size: CardSize; isCentred: boolean} {
  const {isStrip, isCrowded, isDesk} = wish;
  const fits = (size: CardSize) => {
    const {width, height} = cellOf(size);
    const perRow = Math.max(1, Math.floor(area.width / width));
    return isStrip ? count * width <= area.width : Math.ceil(count / perRow) * height <= area.height;
  };
  const larger = isDesk ? ON_A_DESK : isCrowded ? [] : [LARGE];
  const size = (isStrip ? [] : larger).find(fits) ?? SMALL;
  return {size, isCentred: fits(size)};
}
