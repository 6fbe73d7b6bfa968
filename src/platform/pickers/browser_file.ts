import type {PickedFile} from './index';

export function fromBrowserFile(file: File): PickedFile {
  return {uri: URL.createObjectURL(file), fileName: file.name, fileSize: file.size, type: file.type || undefined};
}
