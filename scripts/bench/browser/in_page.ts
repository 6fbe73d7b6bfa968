// These functions are sent to the page as text: they can use nothing of this module, not even each other.

/** The mark by which a page says that what is being timed is over. */
export const END_MARK = 'bench.end';

type Sight = {selector: string; mark: string};

/** The time from the page's opening, or from its last click, to the end of the frame that first shows the element. */
export function timeUntilShown({selector, mark}: Sight): Promise<number> {
  let start = 0;
  addEventListener('click', (event) => (start = event.timeStamp), {capture: true, once: true});
  return new Promise((resolve, reject) => {
    setTimeout(() => reject(new Error(`${selector} was not shown`)), 90_000);
    const look = () =>
      document.querySelector(selector)?.checkVisibility()
        ? setTimeout(() => resolve(performance.mark(mark).startTime - start))
        : requestAnimationFrame(look);
    look();
  });
}

/** The longest frame until the element has been shown for a while, since colours and formulas follow later. */
export async function longestFrameAround({selector, mark, lingerMs}: Sight & {lingerMs: number}): Promise<number> {
  let longest = 0;
  let before = performance.now();
  let end = before + 30_000;
  while (before < end) {
    await new Promise(requestAnimationFrame);
    const now = performance.now();
    longest = Math.max(longest, now - before);
    before = now;
    end = document.querySelector(selector) ? Math.min(end, now + lingerMs) : end;
  }
  if (!document.querySelector(selector)) {
    throw new Error(`${selector} was not shown`);
  }
  performance.mark(mark);
  return longest;
}

type Scroll = {list: string; step: number; until: string; mark: string};

/** Moves the list by `step` points a frame until it has drawn the element, and gives the longest frame. */
export async function longestFrameOfScroll({list, step, until, mark}: Scroll): Promise<number> {
  const scroller = document.querySelector(list);
  let longest = 0;
  let before = performance.now();
  const giveUpAt = before + 240_000;
  while (!document.querySelector(until)) {
    scroller?.scrollBy({top: step, behavior: 'instant'});
    if (before > giveUpAt) {
      throw new Error(`The list has not come to ${until}`);
    }
    await new Promise(requestAnimationFrame);
    const now = performance.now();
    longest = Math.max(longest, now - before);
    before = now;
  }
  performance.mark(mark);
  return longest;
}
