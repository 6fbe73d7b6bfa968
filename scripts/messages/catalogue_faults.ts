/*
 * Judges one translated catalogue against the English one and returns its faults as phrases, an
 * empty list if there are none. The JSON is read twice: parsed for the texts, and scanned line by
 * line for the ids, because parsing hides repeated keys. Each id then goes through faultsOfText,
 * which stops early if the text is unknown, empty or unreadable. Otherwise it gathers all it
 * finds: it compares the parsed parts of both texts, holds the raw text against the rules of the
 * language, and finally formats it on trial.
 */
import {type MessageFormatElement, parse, TYPE} from '@formatjs/icu-messageformat-parser';
import {createIntl, createIntlCache} from 'react-intl';

import {type Language, missingTexts} from './languages';

/**
 * Sample numbers that reach different plural branches. In Russian 1 and 21 take `one`, 2 takes
 * `few`, and 0, 5 and a million take `many`; in French a million takes `many`, which the small
 * numbers do not.
 */
const COUNTS = [0, 1, 2, 5, 21, 1_000_000];

/** These texts may hold plain arguments only, since they are shown without a formatter. */
const UNFORMATTED = ['channel_loader.someone'];

/** A language may add these forms of a text, for when the sentence or a word changes with the person. */
const OWN_FORMS = /_(you|as_actor)$/;

type Texts = Record<string, string>;

/** Lists what is wrong with a translated catalogue. `json` is the text of its file. */
export function faultsOfCatalogue(code: string, language: Language, json: string, english: Texts): string[] {
  const texts: Texts = JSON.parse(json);
  // Finds a key only where it begins a line. A repeated key is found twice here but once in
  // `texts`, so the two counts differ, as they do if two texts share a line.
  const ids = [...json.matchAll(/^\s*"([^"]+)":/gm)].map(([, id]) => id);
  // Compares by code units, the order in which translate.ts writes. Only the first id that is not
  // greater than the one before it is named.
  const misplaced = ids.find((id, index) => index > 0 && id <= ids[index - 1]);
  const missing = language.isComplete ? missingTexts(texts, english) : [];
  return [
    ...(ids.length === Object.keys(texts).length ? [] : ['is not one flat object with one text a line']),
    ...(misplaced ? [`${misplaced} comes a second time or out of order`] : []),
    ...missing.map(([id, text]) => `lacks ${id} (${JSON.stringify(text)})`),
    ...ids.flatMap((id) => {
      // An own form falls back to its base: `some.text_you` is held against the English
      // `some.text` unless English has that form itself. The other rules are still looked up under
      // the full id.
      const original = english[id] ?? english[id.replace(OWN_FORMS, '')];
      return faultsOfText(id, texts[id], original, language, code).map((fault) => `${id} ${fault}`);
    }),
  ];
}

function faultsOfText(id: string, text: string, english: string | undefined, language: Language, code: string) {
  if (english === undefined) {
    return ['is not in the English catalogue'];
  }
  if (text === '') {
    return ['is empty'];
  }
  let parts: Parts;
  try {
    parts = partsOf(text);
  } catch (error) {
    return [`cannot be read: ${String(error)}`];
  }
  const englishParts = partsOf(english);
  const faults: string[] = [];
  const hold = (isRight: boolean, fault: string) => isRight || faults.push(fault);

  // Names are sorted before they are compared, so a translation may change their order in the
  // sentence. They come from sets, so using an argument twice is no difference either.
  for (const kind of ['arguments', 'tags'] as const) {
    const [own, expected] = [parts[kind], englishParts[kind]].map((names) => [...names].sort().join(' '));
    hold(own === expected, `has the ${kind} "${own}", but "${expected}" in English`);
  }
  // Goes by the plurals of the English text: a translation that shows the bare number, as in
  // "Ответов: {count}", has no branches under that name and fails.
  for (const [name, keys] of englishParts.plurals) {
    const branches = parts.plurals.get(name);
    hold(
      !!branches && keysAreRight(branches, keys, language.plurals?.[id], code),
      `has the wrong branches for ${name}`,
    );
  }
  // In this message syntax an apostrophe before a brace starts quoted text: '{name}' would show
  // the braces and the word instead of the value.
  hold(!/'(?=[{}<#'])/.test(text), 'has an apostrophe before a sign, which hides both');
  hold(!UNFORMATTED.includes(id) || !/[{<]/.test(text), 'is shown without a formatter');
  // An accented letter must be one character: "é" written as "e" and a combining accent differs
  // from its NFC form and is reported.
  hold(text === text.normalize('NFC'), 'has letters in parts');
  hold(!english.endsWith(' ') || text.endsWith(' '), 'lacks the space at its end, where another text follows');
  hold(!english.startsWith(' ') || text.startsWith(' '), 'lacks the space at its start, where another text ends');
  if (!language.ownMarks?.includes(id)) {
    hold(marksOf(text) === marksOf(english), `has the marks ${marksOf(text)}, but ${marksOf(english)} in English`);
  }
  hold(
    text !== english || language.sameAsEnglish.includes(id),
    language.isEnglish
      ? 'reads as in English: leave it out'
      : 'reads as in English (if that is right, name it in languages.ts)',
  );
  // The patterns must not have the g flag, or exec would start at the place where it stopped in
  // the text before.
  const wrongMark = language.never.exec(text);
  hold(!wrongMark, `has "${wrongMark?.[0]}", which this language writes otherwise`);
  return [...faults, ...formattingFaults(text, parts, code)];
}

type Parts = {arguments: Set<string>; tags: Set<string>; plurals: Map<string, string[]>};

/**
 * Collects the names that a text uses, going down into tags and into each branch of a plural or
 * select, so an argument that stands in one branch only is found too. Throws if the text cannot be
 * parsed.
 */
function partsOf(text: string): Parts {
  const parts: Parts = {arguments: new Set(), tags: new Set(), plurals: new Map()};
  const read = (elements: MessageFormatElement[]) => {
    for (const element of elements) {
      if (element.type === TYPE.tag) {
        parts.tags.add(element.value);
        read(element.children);
      } else if (element.type !== TYPE.literal && element.type !== TYPE.pound) {
        parts.arguments.add(element.value);
      }
      if (element.type === TYPE.plural || element.type === TYPE.select) {
        const options = Object.entries(element.options);
        if (element.type === TYPE.plural) {
          parts.plurals.set(
            element.value,
            options.map(([key]) => key),
          );
        }
        options.forEach(([, option]) => read(option.value));
      }
    }
  };
  read(parse(text));
  return parts;
}

/**
 * Branches fixed for this text in languages.ts must match exactly, in any order. Otherwise `other`
 * is required, and any category of the language is allowed, as are `one` and the exact numbers of
 * the English text. With =0, one and other in English, Russian may use =0, one, few, many and
 * other, but not `two`.
 */
function keysAreRight(keys: string[], englishKeys: string[], fixed: string | undefined, code: string) {
  if (fixed !== undefined) {
    return [...keys].sort().join() === fixed.split(' ').sort().join();
  }
  const exact = englishKeys.filter((key) => key.startsWith('='));
  const categories = new Intl.PluralRules(code).resolvedOptions().pluralCategories;
  const allowed = new Set(['one', 'other', ...categories, ...exact]);
  return keys.includes('other') && keys.every((key) => allowed.has(key));
}

/** Code words, bold marks, paragraphs and the words that call on a whole channel. */
function marksOf(text: string): string {
  // Both lists are sorted, so marks may move within the sentence, but their number counts: "**a**"
  // gives two bold marks, and losing one of them is a fault.
  const codeWords = text.match(/`[^`]*`|@(channel|all|here)\b/g) ?? [];
  const others = text.match(/\*\*|\n\n/g) ?? [];
  return JSON.stringify([...codeWords.sort(), ...others.sort()]);
}

const cache = createIntlCache();

/**
 * Formats the text once for each sample number, giving that number to every argument and a plain
 * function to every tag. Errors arrive through onError instead of being thrown, and the set keeps
 * one that comes back for several numbers from being listed twice.
 */
function formattingFaults(text: string, parts: Parts, code: string): string[] {
  const faults = new Set<string>();
  const onError = (error: Error) => faults.add(`cannot be formatted: ${error.message.split('\n')[0]}`);
  const intl = createIntl({locale: code, defaultLocale: 'en', messages: {text}, onError}, cache);
  for (const count of COUNTS) {
    const values = [...parts.arguments].map((name) => [name, count]);
    const tags = [...parts.tags].map((name) => [name, (content: unknown) => String(content)]);
    intl.formatMessage({id: 'text'}, Object.fromEntries([...values, ...tags]));
  }
  return [...faults];
}
