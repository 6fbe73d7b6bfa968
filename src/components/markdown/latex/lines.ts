const LINE_BREAK = '\\\\';

/** Cuts formulas at their line breaks, but not inside braces or an environment such as a matrix. */
export function splitLatexCodeInLines(code: string): string[] {
  const lines: string[][] = [];
  let openBraces = 0;
  let openEnvironments = 0;
  for (const piece of code.split(LINE_BREAK)) {
    if (openBraces === 0 && openEnvironments === 0) {
      lines.push([]);
    }
    lines[lines.length - 1].push(piece);
    openBraces += count(piece, /(?<!\\)\{/g) - count(piece, /(?<!\\)\}/g);
    openEnvironments += count(piece, /\\begin\{/g) - count(piece, /\\end\{/g);
  }
  return lines.map((pieces) => pieces.join(LINE_BREAK).trim());
}

function count(text: string, pattern: RegExp): number {
  return text.match(pattern)?.length ?? 0;
}
