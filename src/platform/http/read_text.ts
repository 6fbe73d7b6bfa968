import {SECOND} from '@/constants/durations';
import {emptyFunction} from '@/utils/functions';
import {withTimeLimit} from '@/utils/promises';

/** A line that falls silent for so long inside an answer has died. */
const LONGEST_SILENCE = 30 * SECOND;

/** Reads that many bytes of an answer at most. A small compressed one can unpack to more than a device can take. */
export async function readText(response: Response, maxBytes: number): Promise<{text: string; isWhole: boolean}> {
  const reader = response.body?.getReader();
  const decoder = new TextDecoder();
  let text = '';
  let bytes = 0;
  try {
    while (reader && bytes <= maxBytes) {
      const {value} = await withTimeLimit(reader.read(), LONGEST_SILENCE);
      if (!value) {
        return {text: text + decoder.decode(), isWhole: true};
      }
      text += decoder.decode(value.subarray(0, maxBytes - bytes), {stream: true});
      bytes += value.length;
    }
    return {text, isWhole: !reader};
  } finally {
    // Frees the connection, of which a browser has few.
    reader?.cancel().catch(emptyFunction);
  }
}
