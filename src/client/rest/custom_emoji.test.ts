import {testRequests} from '@test/requests';

testRequests([
  [(c) => c.getCustomEmoji('e1'), 'GET /api/v4/emoji/e1'],
  [(c) => c.getCustomEmojiByName('party'), 'GET /api/v4/emoji/name/party'],
  [(c) => c.getCustomEmojis(), 'GET /api/v4/emoji?page=0&per_page=60&sort='],
  [(c) => c.searchCustomEmoji('pa', {prefix_only: true}), 'POST /api/v4/emoji/search', {term: 'pa', prefix_only: true}],
  [(c) => c.autocompleteCustomEmoji('pa'), 'GET /api/v4/emoji/autocomplete?name=pa'],
]);
