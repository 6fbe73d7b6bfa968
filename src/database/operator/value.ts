/** A row of the tables Global, System and Config. */
export type IdValue<Value = unknown> = {id: string; value: Value};

export function transformValueRecord(row: {value: unknown}, {value}: IdValue) {
  row.value = value;
}
