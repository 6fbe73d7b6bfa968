import {Model, ROW} from '@/database/records/model';

type Context = {utils: {diff: (expected: unknown, received: unknown) => string | null}};
type Matcher = (this: Context, ...values: unknown[]) => {pass: boolean; message: () => string};

/** Prints a record as its values. */
Object.defineProperty(Model.prototype, 'toJSON', {
  value(this: Model) {
    const row = this[ROW];
    return Object.fromEntries(row.store.fields.map(({property}, index) => [property, row.get(index)]));
  },
});

// To print a difference, Jest copies both sides with everything that their getters return. For a record that is the
// whole database, and the copying fails when the stack is full. So the printed values are compared instead.
const jest: {matchers: Record<string, Matcher>} | undefined = Reflect.get(
  globalThis,
  Symbol.for('$$jest-matchers-object'),
);
// The benchmarks come here without Jest.
const matchers = jest?.matchers ?? {};
for (const name of ['toBe', 'toEqual', 'toMatchObject', 'toStrictEqual'].filter((known) => matchers[known])) {
  const compare = matchers[name];
  matchers[name] = function (received, expected) {
    const {utils} = this;
    const {pass, message} = compare.call(this, received, expected);
    return {
      pass,
      message() {
        try {
          return message();
        } catch {
          return `expect(received).${name}(expected)\n\n${utils.diff(expected, received)}`;
        }
      },
    };
  };
}
