/* Functions that only views from outside packages call. Such views import this file and the
   app doesn't, so the type `Services` leaves them out. They are added to the classes of
   their services, but never use `this`: a view may pass a function on without its service. */
import './constants'
import './dialogs'
import './kinfold'
import './otherServices'
import './quizzes'
import './rest'
import './rootScope'
