/** Never gives the same time twice: clients order posts and find changes by it. */
export class Clock {
  private last = 0;
  private past: number | undefined = undefined;

  now(): number {
    if (this.past !== undefined) {
      return this.past++;
    }
    this.last = Math.max(Date.now(), this.last + 1);
    return this.last;
  }

  /** Makes a change as if it had happened at that time. */
  at<T>(time: number, change: () => T): T {
    const before = this.past;
    this.past = time;
    try {
      return change();
    } finally {
      this.past = before;
    }
  }
}
