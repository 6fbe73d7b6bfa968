/** Reads that many bytes of an answer at most. A small compressed one can unpack to more than a device can take. */
export async function readText(response: Response, maxBytes: number): Promise<{text: string; isWhole: boolean}> {
  const reader = response.body?.getReader();
  const decoder = new TextDecoder();
  let text = '';
  let bytes = 0;
  while (reader && bytes <= maxBytes) {
    const {value} = await reader.read();
    if (!value) {
      return {text: text + decoder.decode(), isWhole: true};
    }
    text += decoder.decode(value.subarray(0, maxBytes - bytes), {stream: true});
    bytes += value.length;
  }
  await reader?.cancel();
  return {text, isWhole: !reader};
}
