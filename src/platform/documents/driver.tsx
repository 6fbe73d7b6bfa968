import {File} from 'expo-file-system';
import {startActivityAsync} from 'expo-intent-launcher';
import {composeAsync} from 'expo-mail-composer';
import {Album, Asset} from 'expo-media-library';
import {shareAsync} from 'expo-sharing';
import {Share} from 'react-native';

import {deviceBridge} from '@/platform/device_bridge';
import {files} from '@/platform/files';
import {fileAddress, plainPath} from '@/platform/files/paths';

import type {DocumentsDriver, Mail, SharedText} from './index';
import {wholeText} from './texts';
import {createZipFile} from './zip';

const FLAG_GRANT_READ_URI_PERMISSION = 1;

export const driver: DocumentsDriver = {
  shareText,
  shareFile: (path) => shareAsync(fileAddress(path)),

  opensPdfs: true,
  async openDocument({path, mimeType}) {
    const data = new File(fileAddress(path)).contentUri;
    await startActivityAsync('android.intent.action.VIEW', {
      data,
      type: mimeType,
      flags: FLAG_GRANT_READ_URI_PERMISSION,
    });
  },

  async saveFile(path) {
    if (!deviceBridge) {
      throw new Error('This build cannot save documents.');
    }
    await deviceBridge.saveCopy(plainPath(path));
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
