/** Android writes more into a tag than others: the script that a region implies, and the region's preferences. */
export function usualTag(tag: string): string {
  const {baseName, language, script, region} = new Intl.Locale(tag);
  const shorter = `${language}-${region}`;
  return script && region && new Intl.Locale(shorter).maximize().script === script ? shorter : baseName;
}
