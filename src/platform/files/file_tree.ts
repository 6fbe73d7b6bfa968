import type {FileKind} from './index';
import {folderOf, nameOf} from './paths';

export const FOLDER = 'folder';

export type Entry<Content> = Content | typeof FOLDER;

/** A path with its new entry, or with undefined if that was deleted. */
export type Change<Content> = readonly [path: string, entry: Entry<Content> | undefined];

/** Files and folders in memory, for builds without a file system. Methods that change them return the changes. */
export class FileTree<Content extends object> {
  private readonly entries = new Map<string, Entry<Content>>();
  /** For each folder the paths directly in it. */
  private readonly inside = new Map<string, Set<string>>();

  constructor(private readonly sizeOfContent: (content: Content) => number) {}

  kindOf(path: string): FileKind | undefined {
    const entry = this.entries.get(path);
    return entry && (entry === FOLDER ? 'folder' : 'file');
  }

  find(path: string): Content | undefined {
    const entry = this.entries.get(path);
    return entry === FOLDER ? undefined : entry;
  }

  read(path: string): Content {
    const content = this.find(path);
    if (!content) {
      throw new Error('The file does not exist.');
    }
    return content;
  }

  files(): Array<[path: string, Content]> {
    return [...this.entries].flatMap(([path, entry]) => (entry === FOLDER ? [] : [[path, entry]]));
  }

  sizeOf(path: string): number {
    return this.under(path).reduce((sum, [, entry]) => sum + (entry === FOLDER ? 0 : this.sizeOfContent(entry)), 0);
  }

  list(folder: string): string[] {
    return Array.from(this.inside.get(folder) ?? [], nameOf);
  }

  makeDir(path: string): Change<Content>[] {
    if (this.kindOf(path) === 'file') {
      throw new Error('A file stands where the folder should be.');
    }
    return !path || this.entries.has(path) ? [] : [...this.makeDir(folderOf(path)), ...this.apply([[path, FOLDER]])];
  }

  write(path: string, content: Content): Change<Content>[] {
    if (this.kindOf(path) === 'folder') {
      throw new Error('A folder stands where the file should be.');
    }
    return this.apply([[path, content]]);
  }

  remove(path: string): Change<Content>[] {
    return this.apply(this.under(path).map(([gone]) => [gone, undefined]));
  }

  copy(from: string, to: string): Change<Content>[] {
    const copies = this.under(from).map(([path, entry]) => [to + path.slice(from.length), entry] as const);
    return [...this.remove(to), ...this.apply(copies)];
  }

  move(from: string, to: string): Change<Content>[] {
    return from === to ? [] : [...this.copy(from, to), ...this.remove(from)];
  }

  apply(changes: Change<Content>[]): Change<Content>[] {
    for (const [path, entry] of changes) {
      const folder = folderOf(path);
      if (entry) {
        this.entries.set(path, entry);
        this.inside.set(folder, (this.inside.get(folder) ?? new Set()).add(path));
      } else {
        this.entries.delete(path);
        this.inside.get(folder)?.delete(path);
      }
    }
    return changes;
  }

  private under(root: string): [string, Entry<Content>][] {
    const entry = this.entries.get(root);
    const below = Array.from(this.inside.get(root) ?? [], (path) => this.under(path));
    return [...(entry ? [[root, entry] as [string, Entry<Content>]] : []), ...below.flat()];
  }
}
