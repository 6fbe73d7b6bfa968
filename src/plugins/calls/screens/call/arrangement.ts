/** What a participant's card is made of. */
export type CardSize = {avatar: number; name: number};

export const LARGE: CardSize = {avatar: 96, name: 110};
export const SMALL: CardSize = {avatar: 72, name: 92};

type Area = {width: number; height: number};
type Wish = {
  /** One row that scrolls sideways, beside a shared screen. */
  isStrip: boolean;
  /** Something else needs the room, too. */
  isCrowded: boolean;
};

/** The halo, the name and the host's badge. */
const AROUND_AVATAR = 60;

export function cellOf({avatar, name}: CardSize): Area {
  return {width: name + 20, height: avatar + AROUND_AVATAR};
}

/** The cards stand large as long as all of them can be seen at once, and in the middle while nothing scrolls. */
export function arrange(area: Area, count: number, {isStrip, isCrowded}: Wish): {size: CardSize; isCentred: boolean} {
  const fits = (size: CardSize) => {
    const {width, height} = cellOf(size);
    const perRow = Math.max(1, Math.floor(area.width / width));
    return isStrip ? count * width <= area.width : Math.ceil(count / perRow) * height <= area.height;
  };
  const size = isStrip || isCrowded || !fits(LARGE) ? SMALL : LARGE;
  return {size, isCentred: fits(size)};
}
