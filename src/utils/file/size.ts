const UNITS = [
  ['TB', 1024 ** 4],
  ['GB', 1024 ** 3],
  ['MB', 1024 ** 2],
  ['KB', 1024],
] as const;

const DEFAULT_SERVER_MAX_FILE_SIZE = 50 * 1024 ** 2;

export function getFormattedFileSize(bytes: number): string {
  const [unit, size] = UNITS.find(([, unitSize]) => bytes > unitSize) ?? ['B', 1];
  return `${Math.floor(bytes / size)} ${unit}`;
}

export function getAllowedServerMaxFileSize(config?: {MaxFileSize?: string}): number {
  return config?.MaxFileSize ? parseInt(config.MaxFileSize, 10) : DEFAULT_SERVER_MAX_FILE_SIZE;
}
