import type {PdfFault} from '.';
import {files} from '../files';

/** Finds the faults that show before a reader has opened the file. */
export function faultOf(source: string): PdfFault | undefined {
  const {exists, isDirectory, size} = files.info(source);
  if (!exists || isDirectory) {
    return 'missing';
  }
  return size === 0 ? 'empty' : undefined;
}
