import type {Change} from './changes';
import type {Row} from './row';
import type {Value} from './sql';
import type {Field} from './store';

/** Enough for a long scroll through a channel. What has been dropped is simply read again. */
const MOST_TEXTS = 1000;

/**
 * Rows of one table that were read in one go, since they will be asked for text by text, like the files of each post.
 */
export class RowsAhead {
  private readonly byField = new Map<Field, Map<Value | undefined, Row[]>>();

  find(field: Field, text: string): Row[] | undefined {
    return this.byField.get(field)?.get(text);
  }

  /** `rows` must be all that hold one of the texts. */
  keep(field: Field, texts: readonly string[], rows: readonly Row[]) {
    const groups = this.byField.get(field) ?? new Map<Value | undefined, Row[]>();
    this.byField.set(field, groups);
    texts.forEach((text) => groups.set(text, []));
    rows.forEach((row) => groups.get(row.stored[field.index])?.push(row));
    for (const text of groups.keys()) {
      if (groups.size <= MOST_TEXTS) {
        break;
      }
      groups.delete(text);
    }
  }

  /** The change may have added a row or taken one away. */
  forget({before, after}: Change) {
    this.byField.forEach((groups, {index}) => {
      groups.delete(before?.[index]);
      groups.delete(after?.[index]);
    });
  }

  forgetAll() {
    this.byField.clear();
  }
}
