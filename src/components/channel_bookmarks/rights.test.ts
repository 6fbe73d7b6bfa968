import {bookmarkOptions} from './rights';

const EVERYTHING = {
  isLink: false,
  hasFile: true,
  isCopyProtected: false,
  canAdd: true,
  canEdit: true,
  canDelete: true,
  canDownloadFiles: true,
  enableSecureFilePreview: false,
  publicLinkEnabled: true,
};
const LINK = {isLink: true, hasFile: false};
const FILES_STAY = {canDownloadFiles: false, publicLinkEnabled: false};

test.each([
  [{}, 'edit copy share delete'],
  [{...FILES_STAY, canEdit: false}, 'delete'],
  [{...FILES_STAY, ...LINK, canDelete: false}, 'edit copy share'],
  [{hasFile: false}, 'edit delete'],
  [{...LINK, isCopyProtected: true}, 'edit share delete'],
  [{...LINK, enableSecureFilePreview: true}, 'edit delete'],
])('a bookmark with %j offers: %s', (change, options) => {
  const facts = {...EVERYTHING, ...change};
  expect(bookmarkOptions(facts, facts).join(' ')).toBe(options);
});
