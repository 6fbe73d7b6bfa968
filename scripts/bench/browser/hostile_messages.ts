const LENGTH = 16_000;

/** The message to compare with: ordinary words, as long as the hostile messages. */
export const LONG_MESSAGE = fill('Nothing but plain words. ');

export const HOSTILE_MESSAGES: Record<string, string> = {
  'nested marks': nest('*a ', ' a*'),
  'nested brackets': nest('[', '](a)'),
  'nested quotes': fill('> '),
  'many quotes': fill('> a\n\n'),
  'many paragraphs': fill('a\n\n'),
  'many marks': fill('**a** _b_ '),
  'list items': fill('- a\n'),
  tasks: fill('- [x] a\n'),
  'one wide table': `${fill('|a', 500)}\n${fill('|-', 500)}\n${fill('a\n', 15_000)}`,
  'many tables': fill('a|b|c|d\n-|-|-|-\n1|2|3|4\n\n'),
  links: fill('www.a.com '),
  mentions: fill('@bob '),
  'channel links': fill('~town-square '),
  hashtags: fill('#tag '),
  emoji: `a ${fill(':smile: ', LENGTH - 2)}`,
  'emoji alone': fill(':smile: '),
  images: fill('![a](/a.png) '),
  'code blocks': fill('```js\nlet a;\n```\n'),
  formulas: fill('$x^2$ '),
  'right-to-left and zero-width characters': fill('\u202eשלום\u200b a\u202c'),
};

function fill(unit: string, length = LENGTH) {
  return unit.repeat(length / unit.length);
}

function nest(opening: string, closing: string) {
  const depth = (LENGTH - 1) / (opening.length + closing.length);
  return `${opening.repeat(depth)}a${closing.repeat(depth)}`;
}
