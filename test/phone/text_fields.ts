import type {Engine} from './engine';
import type {View} from './views';

const FRAME_MS = 16;

type Field = {text: string; cursor: number; toldCursor: number; hasFocus: boolean; events: number; drawn?: unknown};

/**
 * The text fields as ReactTextInputManager.kt, ReactEditText.kt and Android's SpannableStringBuilder have them. In each
 * frame the commands of scripts come first, then what React has drawn (MountItemDispatcher.kt).
 */
export function createTextFields({later}: Engine, emit: (view: View, type: string, payload: object) => unknown) {
  const fields = new Map<number, Field>();
  const fieldOf = ({tag}: View) => {
    const field = fields.get(tag) ?? {text: '', cursor: 0, toldCursor: 0, hasFocus: false, events: 0};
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

  function select(view: View, place: number) {
    const field = fieldOf(view);
    field.cursor = Math.max(0, Math.min(place, field.text.length));
    if (field.hasFocus && field.cursor !== field.toldCursor) {
      field.toldCursor = field.cursor;
      emit(view, 'topSelectionChange', {selection: selectionOf(field), target: view.tag});
    }
  }
  /** Android keeps the cursor at the same share of a text that is replaced as a whole. */
  function replaceAll(view: View, text: string) {
    const field = fieldOf(view);
    const {length} = field.text;
    field.text = text;
    select(view, field.cursor < length ? Math.floor((field.cursor * text.length) / length) : text.length);
  }
  function focus(view: View) {
    const field = fieldOf(view);
    if (!field.hasFocus) {
      field.hasFocus = true;
      select(view, field.cursor);
      emit(view, 'topFocus', {target: view.tag});
    }
  }
  function type(view: View, letters: string, replaced = 0) {
    const field = fieldOf(view);
    const before = field.text.slice(0, Math.max(0, field.cursor - replaced)) + letters;
    field.text = before + field.text.slice(field.cursor);
    field.cursor = before.length;
    // A letter makes two events. The first is told to React's own copy of the field.
    field.events += 2;
    const {text, events: eventCount} = field;
    emit(view, 'topChange', {text, eventCount, selection: selectionOf(field), target: view.tag});
    select(view, field.cursor);
  }

  const COMMANDS: Record<string, (view: View, args: [number, string | null, number]) => void> = {
    focus,
    blur(view) {
      if (fieldOf(view).hasFocus) {
        fieldOf(view).hasFocus = false;
        emit(view, 'topBlur', {target: view.tag});
      }
    },
    setTextAndSelection(view, [events, text, start]) {
      if (events >= fieldOf(view).events) {
        if (typeof text === 'string') {
          replaceAll(view, text);
        }
        if (start >= 0) {
          select(view, start);
        }
      }
    },
  };

  return {
    draw(view: View) {
      const {text, mostRecentEventCount} = view.props;
      const isOutdated = () => Number(mostRecentEventCount ?? 0) < fieldOf(view).events;
      if (typeof text === 'string' && text !== fieldOf(view).drawn && !isOutdated()) {
        fieldOf(view).drawn = text;
        inNextFrame(drawn, () => {
          if (!isOutdated()) {
            const {length} = fieldOf(view).text;
            const fromEnd = length - fieldOf(view).cursor;
            replaceAll(view, text);
            select(view, text.length - fromEnd);
          }
        });
      }
    },
    command(view: View, name: string, args: [number, string | null, number]) {
      if (name in COMMANDS) {
        inNextFrame(commands, () => COMMANDS[name](view, args));
      }
    },
    /** The user puts the cursor there. */
    touch(view: View, place = fieldOf(view).text.length) {
      focus(view);
      select(view, place);
    },
    /** The user types at the cursor, in place of so many letters before it. */
    type,
    read: (view: View) => ({...fieldOf(view)}),
  };
}

const selectionOf = ({cursor}: Field) => ({start: cursor, end: cursor});
