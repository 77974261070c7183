/* Names that only views from outside packages call, so those views import this file and the app doesn't.
   `Services` can't promise them, for a build without such a view lacks them. They are added to the
   classes of their services, but never use `this`: a view may pass a function on without its service. */
import './constants'
import './dialogs'
import './kinfold'
import './otherServices'
import './quizzes'
import './rest'
import './rootScope'
