import {aFile} from '@test/fixtures';

import {fileToGalleryItem} from '@/components/gallery/items';
import type {GalleryItem} from '@/types/gallery';

import {actionsFor, previewOf} from './rules';

const SERVER = 'https://chat.test';
const OPEN = {canDownloadFiles: true, enableSecureFilePreview: false, publicLinkEnabled: true};
const SECURE = {enableSecureFilePreview: true};
const NO_DOWNLOADS = {canDownloadFiles: false};

const anItem = (extension: string, mime_type: string) =>
  fileToGalleryItem(aFile({name: `a.${extension}`, extension, mime_type}));
const PICTURE = anItem('png', 'image/png');
const AVATAR: GalleryItem = {...PICTURE, type: 'avatar'};

test.each([
  {name: 'on an open server', actions: ['copying', 'downloading', 'sharing']},
  {name: 'without downloads', rules: NO_DOWNLOADS, actions: ['copying']},
  {name: 'under secure preview', rules: SECURE, actions: []},
  {name: 'for an avatar', item: AVATAR, actions: ['downloading', 'sharing']},
  {name: 'for a picture from the web', item: {...PICTURE, id: 'uid-1'}, actions: []},
])('the footer $name offers $actions', ({item = PICTURE, rules, actions}) => {
  expect(actionsFor(SERVER, item, {...OPEN, ...rules})).toEqual(actions);
});

test.each([
  {type: 'text/plain', canOpen: true},
  {type: 'text/plain', rules: NO_DOWNLOADS, canOpen: false},
  {type: 'text/plain', rules: SECURE, canOpen: false, note: 'gallery.only_pdf'},
  {type: 'application/pdf', rules: SECURE, canOpen: true},
  {type: 'application/zip', canOpen: false, note: 'gallery.unsupported'},
  {type: 'application/zip', rules: NO_DOWNLOADS, canOpen: false, note: 'gallery.unsupported_and_blocked_download'},
])('the server’s rules decide whether a file of $type can be opened: $canOpen', ({type, rules, canOpen, note}) => {
  const preview = previewOf(SERVER, anItem('x', type), {...OPEN, ...rules});
  expect([preview.canOpen, preview.note?.id]).toEqual([canOpen, note]);
});
