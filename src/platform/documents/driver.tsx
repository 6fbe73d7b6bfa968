import {Directory, File, FileMode} from 'expo-file-system';
import {startActivityAsync} from 'expo-intent-launcher';
import {composeAsync} from 'expo-mail-composer';
import {Album, Asset} from 'expo-media-library';
import {shareAsync} from 'expo-sharing';
import {Share} from 'react-native';

import {files} from '@/platform/files';
import {fileAddress} from '@/platform/files/paths';
import {getFullErrorMessage} from '@/utils/errors';

import type {DocumentsDriver, Mail, SharedText} from './index';
import {wholeText} from './texts';
import {createZipFile} from './zip';

const UNKNOWN_TYPE = 'application/octet-stream';

/** A file of up to this size is written at once, since not every provider of folders can append. */
const CHUNK_BYTES = 16 * 1024 * 1024;

const FLAG_GRANT_READ_URI_PERMISSION = 1;

export const driver: DocumentsDriver = {
  shareText,
  shareFile: (path) => shareAsync(fileAddress(path)),

  async openDocument({path, mimeType}) {
    const data = new File(fileAddress(path)).contentUri;
    await startActivityAsync('android.intent.action.VIEW', {
      data,
      type: mimeType,
      flags: FLAG_GRANT_READ_URI_PERMISSION,
    });
  },

  async saveFile(path) {
    const folder = await Directory.pickDirectoryAsync().catch(throwUnlessCancelled);
    if (folder) {
      copyInto(folder, new File(fileAddress(path)));
    }
  },

  async saveToPhotos(path, name) {
    const album = name ? await Album.get(name) : null;
    if (name && !album) {
      await Album.create(name, [fileAddress(path)], false);
    } else {
      await Asset.create(fileAddress(path), album ?? undefined);
    }
  },

  async email({to, subject, body, files: paths}) {
    await composeAsync({recipients: to ? [to] : [], subject, body, attachments: paths.map(fileAddress)});
  },

  shareMail: (mail) =>
    mail.files.length > 0 ? shareAsArchive(mail) : shareText({title: mail.subject, message: mail.body}),
  Host: () => null,
};

/** Unlike `copy`, this finds another name when the folder has such a file. */
function copyInto(folder: Directory, file: File) {
  // The folder adds an ending that it finds missing for the type, and a name with a blank or an accent has none here.
  const {type} = new File(`file:///file${file.extension}`);
  const copy = folder.createFile(file.name, type || UNKNOWN_TYPE);
  const source = file.open(FileMode.ReadOnly);
  try {
    for (let written = 0; written === 0 || written < file.size; written += CHUNK_BYTES) {
      copy.write(source.readBytes(CHUNK_BYTES), {append: written > 0});
    }
  } catch (error) {
    copy.delete();
    throw error;
  } finally {
    source.close();
  }
}

async function shareText(content: SharedText) {
  await Share.share({title: content.title, message: wholeText(content)}, {dialogTitle: content.title});
}

/** The sheet takes a text or one file, so text and files go into one archive. */
async function shareAsArchive({subject, body, files: paths}: Mail) {
  const message = `${files.cacheDir}/archives/message.txt`;
  await files.writeText(message, `${subject}\n\n${body}`);
  const archive = await createZipFile([message, ...paths]);
  if (!archive) {
    throw new Error('The files could not be packed.');
  }
  await shareAsync(fileAddress(archive), {dialogTitle: subject, mimeType: 'application/zip'});
}

function throwUnlessCancelled(error: unknown): undefined {
  if (!/cancel/i.test(getFullErrorMessage(error))) {
    throw error;
  }
}
