import type {PickedFile} from './index';

export async function fromBrowserFile(file: File): Promise<PickedFile> {
  const uri = URL.createObjectURL(file);
  const size = file.type.startsWith('image/') ? await pictureSize(uri) : undefined;
  return {uri, fileName: file.name, fileSize: file.size, type: file.type || undefined, ...size};
}

/** Nothing for a picture that the browser cannot show, which can be sent all the same. */
function pictureSize(uri: string): Promise<{width: number; height: number} | undefined> {
  return new Promise((resolve) => {
    const picture = new Image();
    picture.onload = () => resolve({width: picture.naturalWidth, height: picture.naturalHeight});
    picture.onerror = () => resolve(undefined);
    picture.src = uri;
  });
}
