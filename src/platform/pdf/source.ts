import type {PdfFault} from '.';
import {files} from '../files';

/** What is wrong with a file that no reader needs to see. */
export function faultOf(source: string): PdfFault | undefined {
  const {exists, isDirectory, size} = files.info(source);
  if (!exists || isDirectory) {
    return 'missing';
  }
  return size === 0 ? 'empty' : undefined;
}
