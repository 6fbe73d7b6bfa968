/** Short enough to be read many times a second. */
const ENOUGH = 500;

const FENCE = /^ {0,3}(`{3,}|~{3,})/;
/** Anything that may belong to the block before the blank line: a list goes on, and so does what is indented. */
const GOES_ON = /^(\s|[-+*>]|\d+[.)]?|$)/;
const DEFINITION = /^ {0,3}\[([^\]\n]+)\]:\s+\S.*$/gm;

/**
 * Cuts a long text between its blocks, so that only the end of one that grows has to be read and drawn anew. The parts
 * look as the whole would.
 */
export function splitIntoSections(text: string): string[] {
  const sections: string[] = [];
  let start = 0;
  let position = 0;
  let fence = '';
  let isAfterBlank = false;
  for (const line of text.split('\n')) {
    if (!fence && isAfterBlank && position - start >= ENOUGH && !GOES_ON.test(line)) {
      sections.push(text.slice(start, position));
      start = position;
    }
    const mark = FENCE.exec(line)?.[1] ?? '';
    if (!fence) {
      fence = mark;
    } else if (mark.startsWith(fence) && line.trim() === mark) {
      fence = '';
    }
    isAfterBlank = line.trim() === '';
    position += line.length + 1;
  }
  sections.push(text.slice(start));
  return sections.length > 1 ? withDefinitions(text, sections) : sections;
}

/** "[1]: https://example.com" at the end of a text gives a link its address anywhere in it. */
function withDefinitions(text: string, sections: string[]): string[] {
  const definitions = [...text.matchAll(DEFINITION)].map(([line, label]) => ({line, use: `[${label}]`}));
  return sections.map((section) => {
    const missing = definitions.filter(({line, use}) => section.includes(use) && !section.includes(line));
    return missing.length > 0 ? `${section}\n\n${missing.map(({line}) => line).join('\n')}` : section;
  });
}
