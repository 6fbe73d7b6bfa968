/** A section of this length ends at the next gap between two blocks. Short ones can be parsed many times a second. */
const ENOUGH = 500;

const FENCE = /^ {0,3}(`{3,}|~{3,})/;
/** A line that, after a blank one, may still belong to the block before: a further list item, or an indented line. */
const GOES_ON = /^(\s|[-+*>]|\d+[.)]?|$)/;
const DEFINITION = /^ {0,3}\[([^\]\n]+)\]:\s+\S.*$/gm;

/**
 * Cuts a long text between its blocks. While the text grows, only the last section has to be parsed and drawn again.
 * The sections look the same as the whole text would.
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

/** A line like "[1]: https://example.com" serves links anywhere in the text, so each section needs a copy. */
function withDefinitions(text: string, sections: string[]): string[] {
  const definitions = [...text.matchAll(DEFINITION)].map(([line, label]) => ({line, use: `[${label}]`}));
  return sections.map((section) => {
    const missing = definitions.filter(({line, use}) => section.includes(use) && !section.includes(line));
    return missing.length > 0 ? `${section}\n\n${missing.map(({line}) => line).join('\n')}` : section;
  });
}
