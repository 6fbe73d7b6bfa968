/*
 * Checks that cutting a text loses nothing, leaves finished sections alone while the text grows,
 * and never cuts through a block that belongs together.
 */
import {longReport} from '@chat_server/agents';

import {splitIntoSections} from './sections';

/**
 * 1502 characters, enough for a section to end at the next gap.
 */
const paragraph = `${'word '.repeat(300)}\n\n`;

// The last section of the half text is left out of the comparison, as it may stop in mid-block.
test('A growing text changes in its last section only', () => {
  const text = longReport(40);
  const whole = splitIntoSections(text);
  expect(whole.join('')).toBe(text);
  expect(Math.max(...whole.map((section) => section.length))).toBeLessThan(3000);
  const part = splitIntoSections(text.slice(0, text.length / 2));
  expect(part.slice(0, -1)).toEqual(whole.slice(0, part.length - 1));
});

/**
 * 300 blank lines in 2400 characters: many tempting places to cut.
 */
const lines = 'let a;\n\n'.repeat(300);

test.each([
  ['Code with blank lines', `\`\`\`\n${lines}\`\`\``],
  ['Code that shows code', `\`\`\`\`\n\`\`\`\n${lines}\`\`\`\n\n${lines}\`\`\`\``],
  ['A list with room between its items', '1. one\n\n   more of it\n\n'.repeat(100)],
])('%s stays in one piece', (_, block) => {
  const sections = splitIntoSections(`${paragraph}${block}\n\nThe end`);
  expect(sections.filter((section) => section.includes(block))).toHaveLength(1);
  expect(sections.at(-1)).toBe('The end');
});

// The last section already holds the definition and must not get a second copy.
test('A link finds its address in another section', () => {
  const [first, , last] = splitIntoSections(`See [1].\n\n${paragraph}${paragraph}Plain\n\n[1]: https://example.com`);
  expect(first).toContain('\n[1]: https://example.com');
  expect(last.match(/example/g)).toHaveLength(1);
});
