const {TestEnvironment} = require('jest-environment-node');

/** Lets the kit run each journey, and look at the pages of a failed one before it closes them. */
module.exports = class extends TestEnvironment {
  async handleTestEvent({name, test, error}) {
    if (name === 'test_start') {
      const {fn} = test;
      test.fn = () => this.global.runJourney(test.name, fn);
    }
    if (name === 'test_fn_failure') {
      await this.global.tellWhatWasShown?.(test.name, error);
    }
  }
};
