/**
 * Reads share a turn, a write has one for itself. Otherwise a row that was read before its deletion and decoded after
 * it would come back as a ghost. No work may wait for another turn.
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

  /** The last turn: those before it still run, later ones are refused. */
  close(work: () => Promise<void>): Promise<void> {
    return (this.closing ??= this.write(work));
  }

  private refuse(): Promise<never> {
    return Promise.reject(new Error(`The database ${this.databaseName} is closed`));
  }
}

function ignore() {}
