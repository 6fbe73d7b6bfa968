import {getEmojiTables, getPlainEmojiTables, skinCodes, type EmojiEntry} from './tables';

/** A server's own emoji, stored or as it was sent. */
export type NamedEmoji = {name: string};

type EmojiCell = {name: string; short_name: string; aliases: string[]; category: string};

/** The name under which an emoji is stored, sent and grouped. A custom emoji has only one. */
export function getEmojiFirstAlias(name: string): string {
  return findStandardEmoji(name)?.short_names[0] ?? name;
}

export function getEmojiByName(name: string, customEmojis: readonly NamedEmoji[] = []): EmojiEntry | undefined {
  const isCustom = () => customEmojis.some((emoji) => emoji.name === name);
  return findStandardEmoji(name) ?? (isCustom() ? {short_names: [name], category: 'custom'} : undefined);
}

export function isValidNamedEmoji(name: string, customEmojiNames: readonly string[] = []): boolean {
  return getEmojiTables().EmojiIndicesByAlias.has(name) || customEmojiNames.includes(name);
}

export function getValidEmojis(names: readonly string[], customEmojis: readonly NamedEmoji[]): string[] {
  return names.filter((name) => getEmojiByName(name, customEmojis));
}

export function mapCustomEmojiNames(customEmojis: readonly NamedEmoji[]): string[] {
  return customEmojis.map((emoji) => emoji.name);
}

/** The name of the emoji in a skin tone, or the name itself when it has no such variant. */
export function withSkinTone(name: string, skinTone: string): string {
  const skinned = `${name}_${skinCodes.get(skinTone)}`;
  return isValidNamedEmoji(skinned) ? skinned : name;
}

/** The characters of an entry's `image`. */
export function glyphOf(image: string): string {
  return String.fromCodePoint(...image.split('-').map((code) => parseInt(code, 16)));
}

/** Undefined for a server's own emoji, which has a picture and no character. */
export function glyphByName(name: string): string | undefined {
  const emoji = findStandardEmoji(name);
  return emoji?.image && emoji.category !== 'custom' ? glyphOf(emoji.image) : undefined;
}

/** The picker's cell for a position in the table. */
export function fillEmoji(category: string, index: number): EmojiCell {
  const aliases = getEmojiTables().Emojis[index].short_names;
  return {name: aliases[0], short_name: aliases[0], aliases, category};
}

function findStandardEmoji(name: string): EmojiEntry | undefined {
  const {Emojis, EmojiIndicesByAlias} = name.endsWith('_skin_tone') ? getEmojiTables() : getPlainEmojiTables();
  const index = EmojiIndicesByAlias.get(name);
  return index === undefined ? undefined : Emojis[index];
}

/** For a screen reader, which would read out the underscores. */
export function spokenEmojiName(name: string): string {
  return name.replaceAll('_', ' ');
}
