# Every folder of src is one library, every folder of tests one test program. All of them are compiled with the same
# flags, so that they share one precompiled header.

add_library(base INTERFACE)
target_include_directories(base INTERFACE ${CMAKE_SOURCE_DIR}/src)
target_link_libraries(base INTERFACE Qt6::Widgets Qt6::PrintSupport Qt6::SerialPort Qt6::Network Qt6::Svg)
target_compile_options(base INTERFACE -Wall -Wextra -Werror -Wno-missing-field-initializers
                       $<$<CXX_COMPILER_ID:GNU>:-fpch-preprocess>
                       $<$<CXX_COMPILER_ID:GNU>:-Wno-subobject-linkage> # takes a file within a unit for a header
                       $<$<CXX_COMPILER_ID:GNU>:-Wno-maybe-uninitialized> # false alarms for texts that live in a condition
                       "$<$<CXX_COMPILER_ID:Clang>:SHELL:-Xclang -fno-pch-timestamp>" # both for ccache
                       $<$<CXX_COMPILER_ID:Clang>:-Wno-deprecated-declarations>) # inside the standard library
target_compile_definitions(base INTERFACE QT_NO_FOREACH QT_NO_CAST_FROM_BYTEARRAY)

set(COMMON_HEADERS <algorithm> <functional> <memory> <optional> <string> <vector> <QtCore/QtCore> <QtGui/QtGui>
                   <QtWidgets/QtWidgets>)
add_library(pch OBJECT ${CMAKE_SOURCE_DIR}/cmake/pch.cpp)
target_link_libraries(pch PRIVATE base)
target_precompile_headers(pch PRIVATE ${COMMON_HEADERS})

# Tests have one of their own with the test libraries. Without optimisation they compile in a third of the time.
add_library(testbase INTERFACE)
target_link_libraries(testbase INTERFACE base GTest::gtest Qt6::Test)
target_compile_options(testbase INTERFACE -O0
                       $<$<CXX_COMPILER_ID:GNU>:-Wno-dangling-else>) # an EXPECT may stand alone in an "if"
add_library(testpch OBJECT ${CMAKE_SOURCE_DIR}/cmake/pch.cpp)
target_link_libraries(testpch PRIVATE testbase)
target_precompile_headers(testpch PRIVATE ${COMMON_HEADERS} <gtest/gtest.h> <QtTest/QTest>)
set_target_properties(pch testpch PROPERTIES AUTOMOC OFF)

# The moc step notices a new header only when an old one changes; without its time stamp it looks at all of them.
function(moc_new_files TARGET)
  if(NOT "${ARGN}" STREQUAL "${MOC_FILES_${TARGET}}")
    file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${TARGET}_autogen/timestamp)
    set(MOC_FILES_${TARGET} "${ARGN}" CACHE INTERNAL "")
  endif()
endfunction()

# Compiles a folder's sources in units of several files, where the build type asks for that. Each file registers its
# window under the same name, so that one gets another in each file.
function(compile_together TARGET)
  set_target_properties(${TARGET} PROPERTIES UNITY_BUILD_BATCH_SIZE 12 UNITY_BUILD_UNIQUE_ID OWN_REGISTRATION
                        UNITY_BUILD_CODE_BEFORE_INCLUDE "#define Registration OWN_REGISTRATION")
endfunction()

# These keep the processors busy while the precompiled header is made, which large units hardly miss.
set(FIRST_LIBRARIES windows files tables grid canvas net foundation)

# program_library(name [libraries it calls ...]): the sources of the current folder and those below it as one library
function(program_library NAME)
  file(GLOB_RECURSE SOURCES CONFIGURE_DEPENDS *.cpp *.h)
  add_library(${NAME} STATIC ${SOURCES})
  moc_new_files(${NAME} ${SOURCES})
  compile_together(${NAME})
  target_link_libraries(${NAME} PUBLIC base INTERFACE ${ARGN}) # otherwise it would wait until they are built
  if(NOT CMAKE_UNITY_BUILD OR NOT NAME IN_LIST FIRST_LIBRARIES)
    target_precompile_headers(${NAME} REUSE_FROM pch)
  endif()
  set_property(GLOBAL APPEND PROPERTY PROGRAM_LIBRARIES ${NAME})
endfunction()

# link_program(target): links all libraries whole. Windows register themselves by class name, and a linker would leave
# out what nobody calls.
function(link_program TARGET)
  get_property(LIBRARIES GLOBAL PROPERTY PROGRAM_LIBRARIES)
  target_link_libraries(${TARGET} PRIVATE ${LIBRARIES})
  foreach(LIBRARY ${LIBRARIES})
    target_sources(${TARGET} PRIVATE $<TARGET_OBJECTS:${LIBRARY}>)
  endforeach()
endfunction()

# program_test(name libraries ...): the sources of the current folder and those below it as one test program. The
# windows of the named libraries are registered in it; ALL stands for the whole program.
function(program_test NAME)
  file(GLOB_RECURSE SOURCES CONFIGURE_DEPENDS *.cpp *.h)
  add_library(test_${NAME}_objects OBJECT ${SOURCES})
  moc_new_files(test_${NAME}_objects ${SOURCES})
  compile_together(test_${NAME}_objects)
  set(LIBRARIES ${ARGN})
  if(LIBRARIES STREQUAL "ALL")
    get_property(LIBRARIES GLOBAL PROPERTY PROGRAM_LIBRARIES)
  endif()
  target_include_directories(test_${NAME}_objects PRIVATE ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(test_${NAME}_objects PUBLIC testbase INTERFACE testkit ${LIBRARIES})
  target_precompile_headers(test_${NAME}_objects REUSE_FROM testpch)
  add_executable(test_${NAME}) # its main() is in the testkit
  target_link_libraries(test_${NAME} PRIVATE test_${NAME}_objects)
  foreach(LIBRARY ${LIBRARIES})
    target_sources(test_${NAME} PRIVATE $<TARGET_OBJECTS:${LIBRARY}>)
  endforeach()
  set_target_properties(test_${NAME} PROPERTIES AUTOMOC OFF LINKER_LANGUAGE CXX)
  list(REMOVE_ITEM LIBRARIES windows files tables grid canvas net foundation)
  if(LIBRARIES) # one that knows events
    add_dependencies(test_${NAME} demos)
  endif()
  add_test(NAME ${NAME} COMMAND test_${NAME})
  set_tests_properties(${NAME} PROPERTIES TIMEOUT 1800 ENVIRONMENT "QT_QPA_PLATFORM=offscreen;GTEST_BRIEF=1")
endfunction()
