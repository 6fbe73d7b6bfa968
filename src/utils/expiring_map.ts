/** Forgets each entry a fixed time after it was last set. */
export class ExpiringMap<T> {
  private readonly entries = new Map<string, {value: T; timer: ReturnType<typeof setTimeout>}>();

  constructor(
    private readonly lifetimeMs: number,
    private readonly onChange?: (keys: ReadonlySet<string>) => void,
  ) {}

  get(key: string): T | undefined {
    return this.entries.get(key)?.value;
  }

  set(key: string, value: T) {
    clearTimeout(this.entries.get(key)?.timer);
    this.entries.set(key, {value, timer: setTimeout(() => this.delete(key), this.lifetimeMs)});
    this.onChange?.(new Set(this.entries.keys()));
  }

  delete(key: string) {
    clearTimeout(this.entries.get(key)?.timer);
    if (this.entries.delete(key)) {
      this.onChange?.(new Set(this.entries.keys()));
    }
  }

  clear() {
    this.entries.forEach(({timer}) => clearTimeout(timer));
    this.entries.clear();
    this.onChange?.(new Set());
  }
}
