import './node-global';
import './fast-powers';

// Version 6 gets no security fixes after 1 March 2027: CONTRIBUTING, "Packages that wait", says what replaces it.
export {
  AuthenticationDetails,
  CognitoUser,
  CognitoUserAttribute,
  CognitoUserPool,
  type CognitoUserSession,
  type ICognitoStorage,
  type UserData,
} from 'amazon-cognito-identity-js';
