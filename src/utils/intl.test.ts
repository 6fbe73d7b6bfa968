import {getIntlShape} from './intl';

const message = {id: 'test.joined', defaultMessage: '{name} joined {count} channels'};

test.each([
  {name: 'Mai', text: 'Mai joined 3 channels'},
  {name: 'محمد', text: '\u200e\u2068محمد\u2069 joined 3 channels'},
])('the name $name leaves the text around it as it is', ({name, text}) => {
  expect(getIntlShape('en').formatMessage(message, {name, count: 3})).toBe(text);
});
