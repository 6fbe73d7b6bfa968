/**
 * Reads run side by side, in turns that they share; a write runs alone. Otherwise a row that was read before its
 * deletion and decoded after it would come back. Work must never wait for another turn, since that would wait for it.
 */
export class Turns {
  private lastWrite: Promise<void> = Promise.resolve();
  private readsSince = new Set<Promise<void>>();
  private closing: Promise<void> | undefined;

  constructor(private readonly databaseName: string) {}

  get isClosed(): boolean {
    return this.closing !== undefined;
  }

  read<T>(work: () => Promise<T>): Promise<T> {
    if (this.isClosed) {
      return this.refuse();
    }
    const reads = this.readsSince;
    const result = this.lastWrite.then(work);
    const leave = () => {
      reads.delete(ended);
    };
    const ended: Promise<void> = result.then(leave, leave);
    reads.add(ended);
    return result;
  }

  write<T>(work: () => Promise<T>): Promise<T> {
    if (this.isClosed) {
      return this.refuse();
    }
    const result = Promise.all([this.lastWrite, ...this.readsSince]).then(work);
    this.lastWrite = result.then(ignore, ignore);
    this.readsSince = new Set();
    return result;
  }

  /** Takes the last turn: earlier ones still run, and later ones are refused. */
  close(work: () => Promise<void>): Promise<void> {
    return (this.closing ??= this.write(work));
  }

  /** Resolves once the writes that have begun are done. No other turn begins. */
  halt(): Promise<void> {
    return new Promise((resolve) => {
      const forever = () => new Promise<never>(() => resolve());
      this.write(forever).catch(() => resolve());
    });
  }

  private refuse(): Promise<never> {
    return Promise.reject(new Error(`The database ${this.databaseName} is closed`));
  }
}

function ignore() {}
