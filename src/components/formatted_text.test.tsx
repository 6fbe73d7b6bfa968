import {render, screen} from '@testing-library/react-native';
import type {ReactNode} from 'react';
import {IntlProvider} from 'react-intl';
import {Text} from 'react-native';

import {FormattedText} from './formatted_text';

test('FormattedText places components where the translation has them, and keeps them between drawings', () => {
  const warn = jest.spyOn(console, 'error');
  const draw = (count: number) => (
    <IntlProvider locale='en' messages={{notice: '{second}, <b>{count}</b>, {first} and {second}'}}>
      <FormattedText
        id='notice'
        values={{
          first: <Text>one</Text>,
          second: <Text>two</Text>,
          count,
          b: (parts: ReactNode[]) => <Text>[{parts}]</Text>,
        }}
      />
    </IntlProvider>
  );
  render(draw(3));
  const first = screen.getByText('one');
  screen.rerender(draw(4));

  expect(screen.root).toHaveTextContent('two, [4], one and two');
  expect(screen.getByText('one') === first).toBe(true);
  expect(warn).not.toHaveBeenCalled();
});
