import {aFile} from '@test/fixtures';

import {SecurityManager} from '@/managers/security';
import {testDevice} from '@/platform/testing';

import {offersFor} from './offers';

const OPEN = {canDownloadFiles: true, enableSecureFilePreview: false, publicLinkEnabled: true};
const PICTURE = aFile({name: 'a.png', extension: 'png', mime_type: 'image/png'});
const NOTES = aFile({name: 'a.txt', extension: 'txt', mime_type: 'text/plain'});

afterEach(() => jest.restoreAllMocks());

test.each([
  {name: 'on an open server', download: true, copyLink: true},
  {name: 'under secure preview', rules: {enableSecureFilePreview: true}, download: false, copyLink: false},
  {name: 'without downloads', rules: {canDownloadFiles: false}, download: false, copyLink: true},
  {name: 'without public links', rules: {publicLinkEnabled: false}, download: true, copyLink: false},
  {name: 'under copy protection', config: {copyAndPasteProtection: 'true'}, download: true, copyLink: false},
  {name: 'for a picture barred from the photos', barred: 'CameraRoll', download: true, copyLink: true},
  {name: 'for a document barred from the files', file: NOTES, barred: 'FilesApp', download: false, copyLink: true},
])(
  'the menu of a file $name offers the download: $download, its link: $copyLink',
  ({rules, config = {}, file = PICTURE, barred, download, copyLink}) => {
    testDevice.gates.setManagedConfig(config);
    jest.spyOn(SecurityManager, 'canSaveToLocation').mockImplementation((_, location) => location !== barred);
    expect(offersFor('https://chat.test', file, {...OPEN, ...rules})).toEqual({download, copyLink});
  },
);
