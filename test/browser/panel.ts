import type {Page} from 'playwright-core';

const HOSTS = ['<div></div>', '<div tabindex="0" aria-hidden="true"></div>'];

/**
 * Where the field of a browser's extension, such as a dictionary, can lie. Of one in a shadow tree or a frame, the page
 * sees only the element around it.
 */
export const PANELS: {host: string; tree?: ShadowRootMode}[] = [
  ...HOSTS.flatMap((host) => [{host}, {host, tree: 'open' as const}, {host, tree: 'closed' as const}]),
  {host: '<iframe></iframe>'},
];

/** Adds the panel to the last element of that kind, and presses its field. */
export async function openPanel(page: Page, panel: (typeof PANELS)[number], place = 'body') {
  const opened = await page.evaluateHandle(
    ({host, tree, around}) => {
      const last = [...document.querySelectorAll(around)].at(-1);
      last?.insertAdjacentHTML('beforeend', host);
      const element = last?.lastElementChild as HTMLElement;
      element.style.cssText =
        'position: absolute; right: 0; bottom: 0; width: 80px; height: 24px; border: 0; z-index: 9999';
      const field = document.createElement('input');
      const inside = element instanceof HTMLIFrameElement ? element.contentDocument?.body : element;
      (tree ? element.attachShadow({mode: tree}) : inside)?.append(field);
      return {element, field};
    },
    {...panel, around: place},
  );
  const {x, y} = await opened.evaluate(({element}) => element.getBoundingClientRect());
  await page.mouse.click(x + 40, y + 12);
  return {
    read: () => opened.evaluate(({field}) => field.value),
    drop: () =>
      opened.evaluate(({element}) => {
        const dataTransfer = new DataTransfer();
        dataTransfer.items.add(new File(['text'], 'plan.txt'));
        element.dispatchEvent(new DragEvent('drop', {dataTransfer, bubbles: true, cancelable: true}));
      }),
    close: () => opened.evaluate(({element}) => element.remove()),
  };
}
