import type {Engine} from './engine';
import type {View} from './views';

const FRAME_MS = 16;

type Field = {text: string; cursor: number; events: number; drawn?: unknown};

/**
 * The text fields as ReactTextInputManager.kt and ReactEditText.kt have them. In each frame the commands of scripts come
 * first, then what React has drawn (MountItemDispatcher.kt).
 */
export function createTextFields({later}: Engine, emit: (view: View, type: string, payload: object) => unknown) {
  const fields = new Map<number, Field>();
  const fieldOf = ({tag}: View) => {
    const field = fields.get(tag) ?? {text: '', cursor: 0, events: 0};
    fields.set(tag, field);
    return field;
  };
  let commands: (() => void)[] = [];
  let drawn: (() => void)[] = [];
  function inNextFrame(queue: (() => void)[], run: () => void) {
    if (commands.length + drawn.length === 0) {
      later(() => {
        const all = [...commands, ...drawn];
        [commands, drawn] = [[], []];
        all.forEach((each) => each());
      }, FRAME_MS);
    }
    queue.push(run);
  }

  /** Android keeps the cursor at the same share of a text that is replaced as a whole (SpannableStringBuilder.replace). */
  function replaceAll(field: Field, text: string) {
    const {length} = field.text;
    field.cursor = field.cursor < length && text ? Math.floor((field.cursor * text.length) / length) : text.length;
    field.text = text;
  }
  function select(view: View, place: number) {
    const field = fieldOf(view);
    const cursor = Math.max(0, Math.min(place, field.text.length));
    if (cursor !== field.cursor) {
      field.cursor = cursor;
      tellCursor(view, cursor);
    }
  }
  const tellCursor = (view: View, cursor: number) =>
    emit(view, 'topSelectionChange', {selection: {start: cursor, end: cursor}, target: view.tag});

  return {
    draw(view: View) {
      const {text, mostRecentEventCount} = view.props;
      const field = fieldOf(view);
      if (text === field.drawn || typeof text !== 'string') {
        return;
      }
      field.drawn = text;
      inNextFrame(drawn, () => {
        if (Number(mostRecentEventCount ?? 0) >= field.events) {
          const fromEnd = field.text.length - field.cursor;
          replaceAll(field, text);
          select(view, text.length - fromEnd);
        }
      });
    },
    command(view: View, name: string, [events, text, start]: [number, string | null, number]) {
      if (name === 'setTextAndSelection') {
        inNextFrame(commands, () => {
          const field = fieldOf(view);
          if (events < field.events) {
            return;
          }
          if (text !== null && text !== undefined) {
            replaceAll(field, text);
          }
          if (start >= 0) {
            select(view, start);
          }
        });
      }
    },
    /** The user puts the cursor there. */
    touch: (view: View, place: number) => select(view, place),
    /** The user types at the cursor. */
    type(view: View, letters: string) {
      const field = fieldOf(view);
      field.text = field.text.slice(0, field.cursor) + letters + field.text.slice(field.cursor);
      field.cursor += letters.length;
      field.events += 2;
      emit(view, 'topChange', {text: field.text, eventCount: field.events, target: view.tag});
      tellCursor(view, field.cursor);
    },
    read: (view: View) => ({...fieldOf(view)}),
  };
}
